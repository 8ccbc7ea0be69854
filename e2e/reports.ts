import { expect, type Locator, type Page } from '@playwright/test';
import { DateTime } from 'luxon';
import { type Cloud } from '../dev/cloud/index.ts';
import { createCall, toFormerAgent } from '../dev/cloud/scenario/calls.ts';
import { type Call, type CallAgent } from '../dev/cloud/scenario/journal.ts';
import { type User } from './cloud.ts';

export type ReportName =
  'Call log' | 'Message log' | 'Campaigns' | 'Dispositions' | 'Call volume' | 'Team productivity';

export const results = (page: Page, report: ReportName): Locator =>
  page.getByRole('table', { name: report });

/** Finds the text below a report, such as "1,234 entries". */
export const entryCount = (page: Page, count: number): Locator =>
  page.getByText(new RegExp(`(?<![\\d,])${count.toLocaleString('en-US')} entries( on|$)`));

/** Counts a client's calls or messages in the last seven days, the default period of logs. */
export function countEntries({ scenario }: Cloud, phone: string, kind: 'call' | 'message'): number {
  const since = DateTime.now().setZone('America/Chicago').startOf('day').minus({ days: 6 });
  const entries = scenario.journal.withClient(phone);
  return entries.filter((entry) => entry.kind === kind && +entry.at >= +since).length;
}

/** Opens a report from any page. */
export async function openReport(page: Page, report: ReportName): Promise<void> {
  const tab = page.getByRole('tab', { name: report });
  const link = page.getByRole('navigation').getByRole('link', { name: 'Reports' });
  if (!page.url().includes('/reports')) await link.click();
  await tab.click();
  await expect(tab).toHaveAttribute('aria-selected', 'true');
}

/** Returns the text in each cell of the visible rows, by column title. */
export async function readRows(page: Page, report: ReportName): Promise<Record<string, string>[]> {
  // Cells outside the visible area are rendered later.
  await expect(results(page, report).locator('td:empty')).toHaveCount(0);
  return results(page, report).evaluate((table) => {
    const readCell = (cell: Element) => (cell as HTMLElement).innerText.replace(/\s+/g, ' ').trim();
    const [titles = [], ...rows] = [...table.querySelectorAll('tr:not(.space)')].map((row) =>
      [...row.children].map(readCell),
    );
    return rows.map((cells) =>
      Object.fromEntries(cells.map((text, column) => [titles[column], text])),
    );
  });
}

const header = (page: Page): Locator => page.locator('app-report-header');

/** Opens a popup from the report's header, changes the popup's settings, and applies the change. */
async function changeInPopup(
  page: Page,
  button: Locator,
  edit: (popup: Locator) => Promise<void>,
): Promise<void> {
  await button.click();
  const popup = page.getByRole('dialog');
  await edit(popup);
  await popup.getByRole('button', { name: 'Apply' }).click();
  await expect(popup).toHaveCount(0);
}

/** Opens a filter or "Columns", lets `choose` change the selection, and applies the change. */
export const editFilter = (
  page: Page,
  filter: string,
  choose: (popup: Locator) => Promise<void>,
): Promise<void> =>
  changeInPopup(page, header(page).getByRole('button', { name: filter, exact: true }), choose);

// The period and breakdown buttons are found by selector, because their text is the current
// selection.
export const choosePeriod = (page: Page, preset: string): Promise<void> =>
  changeInPopup(page, header(page).locator('app-date-filter button').first(), (popup) =>
    popup.getByRole('button', { name: preset, exact: true }).click(),
  );

export const breakDown = (page: Page, primary: string, secondary = 'None'): Promise<void> =>
  changeInPopup(
    page,
    header(page).locator('app-breakdown-filter button').first(),
    async (popup) => {
      for (const [rank, name] of Object.entries({ Primary: primary, Secondary: secondary })) {
        const list = popup.getByRole('radiogroup', { name: `${rank} breakdown` });
        await list.getByRole('radio', { name, exact: true }).check();
      }
    },
  );

/** Toggles options of a filter. The filter "Columns" contains the report's columns. */
export const toggleOptions = (page: Page, filter: string, ...choices: string[]): Promise<void> =>
  editFilter(page, filter, async (popup) => {
    for (const name of choices) {
      await popup.getByRole('checkbox', { name, exact: true }).first().click();
    }
  });

/** Selects all columns of a report, and returns their number. */
export async function showAllColumns(page: Page): Promise<number> {
  await header(page).locator('app-columns-filter button').first().click();
  const popup = page.getByRole('dialog');
  // The popup first renders only the columns that fit into it. After a search, it renders all.
  const search = popup.getByRole('searchbox');
  await search.fill('no such column');
  await expect(popup).toContainText('No results found');
  await search.fill('');
  await expect(popup.getByRole('checkbox').first()).toBeVisible();
  const addedCount = await popup
    .locator('input[type=checkbox]:not(:checked, :disabled)')
    .evaluateAll((choices: HTMLElement[]) => {
      choices.forEach((choice) => choice.click());
      return choices.length;
    });
  const applyButton = popup.getByRole('button', { name: 'Apply' });
  if (addedCount > 0) await expect(applyButton).toBeEnabled();
  const count = Number(await popup.locator('app-count-badge').textContent());
  if (addedCount > 0) await applyButton.click();
  else await popup.getByRole('button', { name: 'Cancel' }).click();
  await expect(popup).toHaveCount(0);
  return count;
}

/** Adds an employee without calls, so that reports only count calls that the test adds. */
export function addEmployee({ scenario }: Cloud, firstName: string, lastName: string): User {
  const colleague = [...scenario.users.values()].at(-1);
  if (!colleague) throw new Error('The company has nobody');
  const guid = crypto.randomUUID();
  const email = `${firstName}@cedarfinch.example`.toLowerCase();
  const user = {
    ...colleague,
    id: colleague.id + 1,
    guid,
    email,
    firstName,
    lastName,
    extension: '990',
    isDeleted: false,
  };
  scenario.users.set(guid, user);
  return user;
}

type PastCall = Partial<Call> & { at: Date; talkedFor?: number };

/**
 * Adds a past call to the history. `talkedFor` is the talk time in seconds. 0 means a missed call.
 */
export function addPastCall({ scenario }: Cloud, { talkedFor = 0, ...details }: PastCall): Call {
  const ringingEndedAt = new Date(details.at.getTime() + 8000);
  const isConnected = talkedFor > 0;
  const call = createCall({
    origin: 'incoming',
    clientNumber: '+12105551000',
    businessNumber: '+15125550100',
    state: 'completed',
    outcome: isConnected ? 'connected' : 'missed',
    answeredAt: isConnected ? ringingEndedAt : null,
    endedAt: new Date(ringingEndedAt.getTime() + talkedFor * 1000),
    isRead: true,
    ...details,
  });
  scenario.journal.put(call);
  return call;
}

export const toAgent = ({ guid }: User, details: Partial<CallAgent> = {}): CallAgent => ({
  ...toFormerAgent(guid),
  ...details,
});
