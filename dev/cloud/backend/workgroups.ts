import { json } from '../http/router.ts';
import { offer, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';

/** Handles the request for the workgroups, which can be edited only in the web console. */
export function offerWorkgroups(service: Service): void {
  const { scenario } = service;
  offer(service, 'GET', endpoints.getUsersGroups, () =>
    json(
      scenario.workgroups.map(({ memberGuids, ...group }) => ({
        ...group,
        members: memberGuids
          .flatMap((guid) => scenario.users.get(guid) ?? [])
          .filter(({ isDeleted }) => !isDeleted)
          .map(({ id, guid, firstName, lastName }) => ({
            id,
            userGuid: guid,
            first_name: firstName,
            last_name: lastName,
          })),
      })),
    ),
  );
}
