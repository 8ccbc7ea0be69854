import { randomItem } from '@core/utils/array-utils.model';
import { getRandomInt } from '@core/utils/number-utils.model';
import { faker } from '@faker-js/faker/locale/en';
import { type User, UserRole } from '../user.model';

/** The ids start after `lastId`, so that actions on mock users never affect real ones. */
export const generateMockUsers = (count = 1, lastId = 0): User[] =>
  Array.from({ length: count }, (_, index) => createUser(lastId + index + 1));

function createUser(id: number): User {
  const names = { firstName: faker.person.firstName(), lastName: faker.person.lastName() };
  const avatar = 'assets/images/art/fishing-pond.png';
  return {
    id,
    userGuid: faker.string.uuid(),
    first_name: names.firstName,
    last_name: names.lastName,
    login: `${names.firstName}_${names.lastName}`.toLowerCase(),
    email: faker.internet.email(names),
    extension: String(getRandomInt(1000, 2000)),
    role: randomItem(Object.values(UserRole)),
    is_me: false,
    is_supervisor: faker.datatype.boolean(0.3),
    timezone_id: faker.location.timeZone(),
    avatars: faker.datatype.boolean(0.6) ? { small_url: avatar, default_url: avatar } : undefined,
    created_at: faker.date.past().toISOString(),
    last_login: faker.datatype.boolean(0.8)
      ? faker.date.recent({ days: 90 }).toISOString()
      : undefined,
    non_us_country: faker.datatype.boolean(),
    phones: Array.from({ length: getRandomInt(0, 3) }, () =>
      faker.phone.number({ style: 'national' }),
    ),
    is_deleted: false,
    is_legacy: false,
    disableSelfResetPassword: false,
    managerResetsPasswordMode: '',
  };
}
