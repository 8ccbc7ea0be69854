/*
 * Handles what users can read and change about themselves. The handlers check the input first and
 * then store a changed copy of the user. Simple fields go straight into `scenario.users`, the time
 * zone and the emergency address go through `changeUsers`, and a full profile update goes through
 * `saveUser`. Failures carry the status `fupd`, and most are thrown as refusals.
 */
import { json, Refusal } from '../http/router.ts';
import { flag, nullable, oneOf, readBody, readQuery, record, text } from '../http/shape.ts';
import { isTimeZone } from '../scenario/time-zones.ts';
import { MIN_PASSWORD_LENGTH } from '../scenario/users.ts';
import { addRoute, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';
import { findAddressProblem } from './address-provider.ts';
import { requirePermission, mayUpdateOwnProfile } from './member-rights.ts';
import { changeUsers, saveUser, toUserDetails } from './user-changes.ts';
import { emergencyAddress, userUpdate } from './user-shapes.ts';

const base = endpoints.getProfileUrl;

/** Lets users read and change their own profile. */
export function addProfileRoutes(service: Service): void {
  const { scenario } = service;

  // The user is passed twice, since the viewer and the member shown are the same person here.
  addRoute(service, 'GET', base, ({ origin }, user) =>
    json(toUserDetails(scenario, user, user, origin)),
  );

  addRoute(service, 'PUT', base, (request, user) => {
    const update = readBody(request, userUpdate);
    // Has to come before `saveUser`: it throws if the update isn't allowed, and so nothing is
    // saved.
    requirePermission(mayUpdateOwnProfile(scenario, user, update));
    // The callback builds the answer from the user it is given, because `user` still holds the
    // values from before the update.
    return json(
      saveUser(scenario, user, update, (changed) =>
        toUserDetails(scenario, changed, changed, request.origin),
      ),
    );
  });

  addRoute(service, 'POST', `${base}/setpassword`, (request, user) => {
    const body = readBody(request, record({ old_password: text, new_password: text }));
    // Checked first, so a wrong current password gives 403 even to users who may not change
    // theirs.
    if (body.old_password !== user.password) {
      throw new Refusal(403, { status: 'fupd', message: 'The current password is wrong' });
    }
    if (!user.mayChangePassword)
      throw new Refusal(400, {
        status: 'fupd',
        message: 'Ask your administrator for a new password',
      });
    // The password is measured as sent, without trimming, and one of exactly the minimum length
    // passes.
    if (body.new_password.length < MIN_PASSWORD_LENGTH) {
      const message = `Use at least ${MIN_PASSWORD_LENGTH} characters`;
      throw new Refusal(400, { status: 'fupd', message });
    }
    // Stores a copy with the new password, and all other fields carry over from `user`.
    scenario.users.set(user.guid, { ...user, password: body.new_password });
    return json({ status: 'upd' });
  });

  addRoute(service, 'POST', endpoints.updateOnboardingInfoUrl, (request, user) => {
    const { onboardingState } = readBody(request, record({ onboardingState: oneOf(0, 1, 2, 3) }));
    scenario.users.set(user.guid, { ...user, onboardingState });
    return json({ status: 'upd' });
  });

  addRoute(service, 'PUT', endpoints.updateTimezoneUrl, (request, user) => {
    const { timezone_id: timezone } = readBody(request, record({ timezone_id: text }));
    // An unknown zone is reported in a returned answer, not a thrown refusal, so a client has to
    // look at `status`.
    if (!isTimeZone(timezone)) {
      return json({ status: 'fupd', errors: [{ message: `There is no time zone ${timezone}` }] });
    }
    // Returns before `changeUsers`, so choosing the current zone again touches no data.
    if (timezone === user.timezone) return json({ status: 'nochanges' });
    changeUsers(scenario, [{ ...user, timezone }]);
    return json({ status: 'upd' });
  });

  addRoute(service, 'PUT', endpoints.updateEmergencyAddressUrl, (request, user) => {
    const shape = record({ non_us_country: flag, emergency_address: nullable(emergencyAddress) });
    const { non_us_country: isOutsideUs, emergency_address: address } = readBody(request, shape);
    // A null address skips the check and leaves `problem` null.
    const problem = address && findAddressProblem(address);
    if (problem) {
      const errors = [{ error_code: 'AddressProviderError', message: problem }];
      throw new Refusal(400, { status: 'fupd', errors });
    }
    // Users outside the US end up without an address, even if the request contained one. It was
    // still checked above, so a faulty address is refused for them too.
    const changed = { ...user, isOutsideUs, emergencyAddress: isOutsideUs ? null : address };
    changeUsers(scenario, [changed]);
    return json({ status: 'upd' });
  });

  addRoute(service, 'PUT', endpoints.setUserRingtone, (request, user) => {
    const { ringname } = readQuery(request, { ringname: text });
    scenario.users.set(user.guid, { ...user, ringtone: ringname });
    return json({});
  });
}
