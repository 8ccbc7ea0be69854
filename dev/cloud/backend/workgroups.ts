/*
 * Answers with the scenario's workgroups, replacing the stored member guids with short member
 * records.
 */
import { json } from '../http/router.ts';
import { addRoute, type Service } from '../service.ts';
import { endpoints } from './endpoints.ts';

/** Lists the workgroups, which can only be edited in the web console. */
export function addWorkgroupRoutes(service: Service): void {
  const { scenario } = service;
  // `flatMap` with an empty array drops guids that have no user, and the filter drops deleted
  // users, so a group can end up with an empty `members` list.
  addRoute(service, 'GET', endpoints.getUsersGroups, () =>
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
