/*
 * Checks the description for each kind of campaign item: current, deleted, known only by name, and
 * without a name.
 */
import { type CampaignItem, describeCampaignItem } from './campaign-item.model';

const created = '2024-06-05T10:00:00Z';
/**
 * Differs from `created`, so the expected date reveals which of the two fields was used.
 */
const whenArchived = '2024-07-01T10:00:00Z';
const running = { id: 'a', name: 'Spring', mode: 'Predictive', state: 'Running', created };

// `toMatchObject` compares just the listed fields. The items are typed as `object` and cast later,
// because they lack fields that a real campaign must have.
it.each<[string, object, object]>([
  [
    'a running campaign',
    running,
    { isDeleted: false, state: 'Running', mode: 'Predictive dialing', date: created },
  ],
  [
    'a deleted campaign, whatever state it was in',
    { ...running, whenArchived },
    { isDeleted: true, state: 'Archived', shortMode: 'Predictive', date: whenArchived },
  ],
  [
    'a campaign of which only the name is known',
    { id: 'a', name: 'Spring', isRestored: true },
    { name: 'Spring', isDeleted: true, state: 'Archived', mode: 'Unknown', event: 'Deleted' },
  ],
  ['a campaign without a name', { ...running, name: undefined }, { name: '' }],
])('describes %s', (_, item, expected) =>
  expect(describeCampaignItem(item as CampaignItem)).toMatchObject(expected),
);
