import { json } from '../http/router.ts';
import { type BusinessNumber } from '../scenario/scenario.ts';
import { type NumberAccess } from '../scenario/users.ts';
import { offer, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';

const toRecord = (
  { number, label, isTollFree, isMessaging, isMms, deletedAt }: BusinessNumber,
  access: NumberAccess,
) => ({
  number,
  label,
  mayCall: !deletedAt && (access.all || access.calls.includes(number)),
  mayText: !deletedAt && (access.all || access.messages.includes(number)),
  smsMode: isMessaging ? 'Enabled' : 'NotCapable',
  numberMessagingVerified: isMessaging,
  isMmsEnabled: isMms,
  isTollFree,
  ...(deletedAt && { whenDeleted: deletedAt.toISOString() }),
});

/** Handles the request for the company's numbers, and for what the user may do with each of them. */
export function offerNumbers(service: Service): void {
  offer(service, 'GET', endpoints.getBusinessNumbers, (_, { access }) => {
    const numbers = [...service.scenario.numbers.values()];
    const list = (areDeleted: boolean) =>
      numbers
        .filter(({ deletedAt }) => (deletedAt !== null) === areDeleted)
        .map((number) => toRecord(number, access));
    return json({
      isSuccess: true,
      message: '',
      data: { phoneNumbers: list(false), deletedPhoneNumbers: list(true) },
    });
  });
}
