/*
 * Builds asynchronous validators for forwarding numbers, which compare a number with loaded store
 * data or with the subscription's limits. Both return observables that complete after one result,
 * because Angular waits for completion before it leaves the pending status.
 */
import type { AsyncValidatorFn } from '@angular/forms';
import type { ConfigStateQuery } from '@core/config/config-state.query';
import { whenLoaded } from '@core/store/when-loaded';
import { isOutsideCountryCodeOne, normalizePhone } from '@core/utils/phone-utils.model';
import type { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import type { UsersQuery } from '@data/users/users.query';
import { combineLatest, first, map, of, switchMap, timer } from 'rxjs';
import { ForwardingPhoneError } from '../validation/profile-errors.model';

const TYPING_DEBOUNCE_MS = 200;

/** Rejects business numbers, and numbers that a colleague already uses for forwarding. */
export const forwardingOccupancyValidator =
  (
    {
      usersQuery,
      businessNumbersQuery,
    }: { usersQuery: UsersQuery; businessNumbersQuery: BusinessNumbersQuery },
    getOwnPhones: () => readonly string[],
  ): AsyncValidatorFn =>
  ({ pristine, value }) => {
    const phone = normalizePhone(value ?? '');
    // The member's own stored numbers are accepted in any notation, because they would otherwise
    // be found among the used forwardings and rejected.
    if (pristine || !phone || getOwnPhones().some((ownPhone) => normalizePhone(ownPhone) === phone))
      return of(null);
    // Angular cancels the running validation when the value changes, so the timer restarts with
    // each keystroke and only a pause of 200 ms leads to a lookup.
    return timer(TYPING_DEBOUNCE_MS).pipe(
      switchMap(() =>
        combineLatest([
          usersQuery.withLoading(usersQuery.selectForwardings()),
          whenLoaded(businessNumbersQuery, businessNumbersQuery.selectAll()),
        ]),
      ),
      first(),
      map(([forwardings]) => {
        if (forwardings.has(phone)) return { [ForwardingPhoneError.Occupied]: true };
        // This reads the store directly. It is reliable here because `combineLatest` has already
        // waited for the business numbers.
        return businessNumbersQuery.hasEntity(phone)
          ? { [ForwardingPhoneError.IsBusinessNumber]: true }
          : null;
      }),
    );
  };

export const internationalForwardingValidator =
  (configStateQuery: ConfigStateQuery): AsyncValidatorFn =>
  ({ value }) => {
    // Input without a digit isn't a number yet, so the limits aren't consulted.
    if (!value || !/\d/.test(value) || !isOutsideCountryCodeOne(value)) return of(null);
    return configStateQuery.$subscriptionLimits.pipe(
      first(),
      map(({ AllowInternationalCalls: isAllowed }) =>
        isAllowed ? null : { [ForwardingPhoneError.IsInternational]: true },
      ),
    );
  };
