/*
 * Checks the two conversions in the filter choices that lose or reorder data: the merging of call
 * results, and the order and labels of campaigns. The inputs are deliberately out of order or
 * incomplete, so that sorting and fallbacks show in the output.
 */
import type { Campaign } from '@data/campaigns/campaign.model';
import { toCampaignItems, toResultChoices, toResults } from './filter-choices.model';

it('combines three results into one option', () => {
  // "missed" and "voiceMail" both turn into "noAnswer", and the duplicate is removed at its second
  // place.
  expect(toResultChoices(['missed', 'connected', 'voiceMail'])).toEqual(['noAnswer', 'connected']);
  // The unknown id disappears, and "noAnswer" expands to three results in its place after
  // "connected".
  expect(toResults(['connected', 'noAnswer', 'unheard-of'])).toEqual([
    'connected',
    'missed',
    'noAnswer',
    'voiceMail',
  ]);
});

it('lists campaigns from newest to oldest, and then deleted campaigns', () => {
  // The cast allows an object with just the fields that toCampaignItems reads.
  const campaign = (id: string, created: string, description?: string) =>
    ({ id, name: id, created, generalSettings: { description } }) as Campaign;
  const items = toCampaignItems(
    [
      campaign('Spring', '2026-03-01T10:00:00Z'),
      campaign('Autumn', '2026-09-01T10:00:00Z', 'For <Anna> & co'),
    ],
    [
      { id: '1', mode: 'Preview' },
      { id: '2', mode: 'Preview', name: 'Old', whenArchived: '2025-01-05T10:00:00Z' },
      { id: '3', mode: 'Preview', name: 'Older', whenArchived: '2024-01-05T10:00:00Z' },
    ],
  );
  // Ten o'clock UTC falls on the same calendar day in zones from UTC−10 to UTC+13, so these labels
  // don't depend on the local zone there. The entry without a name or date gets the fallback name
  // and comes last.
  expect(items.map(({ value }) => value)).toEqual([
    { main: 'Autumn', sub: 'Created Sep 1, 2026' },
    { main: 'Spring', sub: 'Created Mar 1, 2026' },
    { main: 'Old', sub: 'Deleted Jan 5, 2025' },
    { main: 'Older', sub: 'Deleted Jan 5, 2024' },
    { main: 'Deleted campaign', sub: '' },
  ]);
  expect(items[0]?.tooltip).toEqual({ title: 'Autumn', body: 'For &lt;Anna&gt; &amp; co' });
});
