/*
 * Lists the company's phone numbers in two groups, current and deleted. Both groups pass through
 * `toRecord`, which joins the facts about a number with the access of the requesting user.
 */
import { json } from '../http/router.ts';
import { type BusinessNumber } from '../scenario/scenario.ts';
import { type NumberAccess } from '../scenario/users.ts';
import { addRoute, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';

/**
 * A deleted number can't be used even by someone with access to all numbers. `mayText` reflects
 * access alone, so it can be true while `smsMode` is `NotCapable`. Spreading a null `deletedAt`
 * adds nothing, so current numbers have no `whenDeleted` field.
 */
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

/** Lists the company's phone numbers, and what the user may do with each number. */
export function addBusinessNumberRoutes(service: Service): void {
  addRoute(service, 'GET', endpoints.getBusinessNumbers, (_, { access }) => {
    const numbers = [...service.scenario.numbers.values()];
    const currentNumbers = numbers.filter(({ deletedAt }) => deletedAt === null);
    const deletedNumbers = numbers.filter(({ deletedAt }) => deletedAt !== null);
    return json({
      isSuccess: true,
      message: '',
      data: {
        phoneNumbers: currentNumbers.map((number) => toRecord(number, access)),
        deletedPhoneNumbers: deletedNumbers.map((number) => toRecord(number, access)),
      },
    });
  });
}
