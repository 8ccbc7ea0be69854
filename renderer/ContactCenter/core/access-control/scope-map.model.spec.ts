/*
 * Checks which actions `hasRight` finds in parsed rights, and which items `parseScope` rejects.
 */
import { hasRight, parseScope } from './scope-map.model';

/**
 * The scope 'user:agent' is listed twice, so its set has to hold both 'edit' and 'create'.
 */
const scopeMap = parseScope(
  ' contactcenter:agent.view\treports.full  user:agent.edit\njournal:calls.view user:agent.create ',
);

// 'user:agent:profile:role' has no entry, so the search cuts off ':role' and then ':profile' until
// it finds 'edit' on 'user:agent'.
it.each([
  ['view', 'contactcenter:agent', true],
  ['view', 'contactcenter:supervisor', false],
  ['view', 'contactcenter', false],
  ['full', 'reports:exports', true],
  ['view', 'reports:basic', true],
  ['edit', 'user:agent:profile:role', true],
  ['create', 'user:agent', true],
  ['view', 'user:agent', false],
  ['full', 'journal:calls:bn+15550100000', false],
])('finds whether "%s" is granted on "%s": %s', (action, scope, granted) =>
  expect(hasRight(scopeMap, action, scope)).toBe(granted),
);

it.each(['reports', 'reports.exports.full', '.view', 'reports.'])('rejects the item "%s"', (item) =>
  expect(() => parseScope(`statuses.full ${item}`)).toThrow(`Invalid scope source: ${item}`),
);
