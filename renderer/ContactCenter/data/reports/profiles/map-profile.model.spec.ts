/*
 * Checks the profiles that are created from the shipped definitions with small, handmade catalogs.
 * The tests follow a disposition or status through `getShippedProfile` to the resulting columns,
 * and compare names, aliases and groups. Several expected values depend on aliases in the shipped
 * definitions, so a change there can require new values here.
 */
import type { Disposition } from '../../dispositions/disposition.model';
import { createStatus, getShippedProfile, shippedDefinitions } from '../testing/shipped-profiles';

/**
 * Takes a single digit, because a longer number would make the last part of the GUID too long.
 */
const idOf = (digit: number) => `00000000-0000-0000-0000-00000000000${digit}`;
const agentDisposition = (digit: number, name: string): Disposition => ({
  id: idOf(digit),
  name,
  type: 'Agent',
});
const system = (id: string, name: string): Disposition => ({ id, name, type: 'System' });

it('all columns in the profiles file have a description, and an id that is unique in their profile', () => {
  for (const { id, columnGroups } of shippedDefinitions) {
    const columns = columnGroups.flatMap((group) => group.columns);
    // Columns with the id `$id$` are templates that get their real id from an entry, so this id
    // may occur more than once in a profile.
    const statuses = columns.filter((column) => column.id !== '$id$');
    expect(new Set(statuses.map((column) => column.id)).size, id).toBe(statuses.length);
    expect(columns.filter(({ description }) => !description)).toEqual([]);
  }
});

it('creates a column with a unique name and alias for each disposition', () => {
  // Each entry covers one case: a name shared with a system disposition, an alias that a fixed
  // column uses, special characters, and an invalid id. The last one gets no column, so three rows
  // are expected.
  const dispositions = [
    system('12', 'No answer'),
    agentDisposition(1, 'No answer'),
    agentDisposition(2, 'Transferred'),
    agentDisposition(3, 'It\'s `new`: "hot"'),
    { ...agentDisposition(4, 'Sale'), id: "x' or 1 = 1" },
  ];
  const { columns } = getShippedProfile('campaigns', { dispositions }).reportStructure;
  const createdColumns = columns
    .filter(({ groupId }) => groupId === 'agent-dispositions')
    .map(({ name, request }) => [name, ...(request?.showColumns ?? []), request?.workColumns[0]]);
  const count = (alias: string, digit: number) =>
    `${alias}: countIf(agent_disposition=toUUIDOrNull('${idOf(digit)}'))`;
  expect(createdColumns).toEqual([
    ['No answer (1)', 'No answer (1)', count('No answer (1)', 1)],
    // The alias "Transferred" is already taken by another column of the report.
    ['Transferred', 'Transferred (1)', count('Transferred (1)', 2)],
    ['It\'s `new` "hot"', 'Its new hot', count('Its new hot', 3)],
  ]);
  expect(columns.find(({ id }) => id === 'contact-no-response')).toMatchObject({
    name: 'No answer',
    shortName: 'C. no response',
    tooltipStyle: { color: 'secondary-100--130', options: { iconText: 'System disposition' } },
  });
  expect(columns.some(({ id }) => id === 'agent-abandoned')).toBe(false);
});

it('creates separate columns for a deleted status and a new one with the same name', () => {
  // The deleted status is first in the input, but its group comes later in the profile. By then
  // the new status has taken the alias "Lunch seconds", so the deleted one gets "Lunch (1)
  // seconds".
  const statuses = [
    createStatus(idOf(1), { isDeleted: true }),
    createStatus(idOf(2), { name: 'Lunch <b>long</b>' }),
    createStatus(idOf(3), {}),
  ];
  const { columns } = getShippedProfile('team-productivity', { statuses }).reportStructure;
  const createdColumns = columns.filter(({ id }) => id.startsWith('0000'));
  expect(
    createdColumns.map(({ id, groupId, request }) => [id, groupId, request?.showColumns]),
  ).toEqual([
    [idOf(2), 'non-call-activities', ['Lunch <b>long</b> seconds']],
    [idOf(3), 'non-call-activities', ['Lunch seconds']],
    [idOf(1), 'former-statuses', ['Lunch (1) seconds']],
  ]);
  // Markup in a name is escaped in the description, while the alias above keeps it.
  expect(createdColumns[0]?.description).toContain('Lunch &lt;b&gt;long&lt;/b&gt;');
});

it('shows billed minutes only to super administrators', () => {
  const hasBilledMinutes = (managerRole?: string) =>
    getShippedProfile('call-volume', { managerRole }).reportStructure.columns.some(
      ({ id }) => id === 'billed-minutes',
    );
  expect([undefined, 'ResellerAdmin', 'SuperAdmin'].map(hasBilledMinutes)).toEqual([
    false,
    false,
    true,
  ]);
});
