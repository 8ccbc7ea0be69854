/*
 * Turns the lines of a report into CSV text. `exportLines` chooses the columns from the aliases,
 * derives a title for each and formats the values by their type and alias. First-name columns are
 * special: they get the title "Employee" and are filled by `nameEmployee`, which adds the matching
 * last name, instead of by `toCell`.
 */
import { toCsv } from '../http/csv.ts';
import { GENERAL_VOICEMAIL_BOX_ID } from '../scenario/call-owner.ts';
import { type Scenario } from '../scenario/scenario.ts';
import { formatDay, formatDuration, formatFigure, formatNumberOfCompany } from './export-texts.ts';
import { toJsonValue } from './functions.ts';
import { type Line } from './query.ts';

/** Column titles by alias. The titles of all other columns are derived from their aliases. */
const titles: Record<string, string> = {
  CampaignName: 'Campaign',
  CampaignStateName: 'Current status',
  CampaignCreated: 'Date created',
  BusinessNumber: 'Business number',
  WorkgroupName: 'Workgroup',
  DayOfWeek: 'Day of week',
  HourOfDay: 'Hour of day',
  TotalConnected: 'Connected',
  TotalDidntConnect: 'Didn’t connect',
  ConnectionRate: 'Conn. rate',
  EffectiveRate: 'Eff. ans. rate',
  DialerAbandonRate: 'Aban. rate',
  CallTransferRate: 'Transf. rate',
  ServiceLevel: 'Service level',
  BilledMinutes: 'Billed minutes',
  WaitTime: 'Wait time',
  TalkTime: 'Talk time',
  'Total On a call': 'Total on a call',
  'Total do not disturb': 'Total DND',
  'Do not disturb': 'DND',
  'No agent route': 'No-agent route',
  'Agent did not answer': 'A. no response',
  'Agent busy': 'A. busy',
  'Agent in do-not-disturb': 'A. DND',
  'Agent does not exist': 'A. nonexistent',
  'Timed out': 'Conversation timed out',
  'No answer': 'C. no response',
  Busy: 'C. busy',
  'Abandoned by agent': 'A. abandoned',
  'Declined by agent': 'A. declined',
  'Abandoned in queue': 'Abandoned queue',
  'Callback requested': 'Callback request',
  'Blocked by do-not-call list': 'I. DNC',
  'Blocked by national do-not-call list': 'N. DNC',
  'Abandoned by contact': 'C. abandoned',
  'Dropped by contact': 'C. dropped',
  'Blocked as spam': 'Spam filt.',
};
/** Abbreviations for titles: "InboundConnectedDynamic" becomes "Inb. connected dynamic". */
const directionAbbreviations: Record<string, string> = {
  Inbound: 'Inb.',
  Outbound: 'Out.',
  Internal: 'Int.',
};
const durationAliases = ['WaitTime', 'TalkTime', 'AWT', 'ATT', 'AHT', 'AHTD'];
const isPercentage = (alias: string): boolean =>
  alias === 'ServiceLevel' || alias.endsWith('Percent');

/**
 * Splits off the unit first and calls itself for the rest, so a unit and a direction can be
 * combined: "InboundConnectedPercent" becomes "Inb. connected, %". An alias that fits no pattern
 * and has no entry in `titles` is its own title.
 */
function toTitle(alias: string): string {
  const aliasWithUnit = /^(.+?) ?(Percent|seconds)$/.exec(alias);
  if (aliasWithUnit) {
    const [, aliasWithoutUnit = '', unit] = aliasWithUnit;
    return `${toTitle(aliasWithoutUnit)}, ${unit === 'Percent' ? '%' : 'seconds'}`;
  }
  // The direction must be followed by a capital letter, so "Internal" alone is not abbreviated.
  const aliasWithDirection = /^(Inbound|Outbound|Internal)([A-Z]\w*)$/.exec(alias);
  if (aliasWithDirection) {
    const [, direction = '', figure = ''] = aliasWithDirection;
    // `\B` skips the first capital, because the template below already puts a space before it.
    const figureWords = figure.replace(/\B[A-Z]/g, ' $&').toLowerCase();
    return `${directionAbbreviations[direction]} ${figureWords}`;
  }
  return titles[alias] ?? alias;
}

/** First and last names are exported as a single column. */
const firstNameAliases = ['AgentFN', 'EmployeeFirstName'];
/**
 * Pairs each first-name alias with its last-name alias. `exportLines` also uses the values to
 * decide which columns to drop, so a new pair belongs both here and in `firstNameAliases`.
 */
const lastNameAliases: Record<string, string> = {
  AgentFN: 'AgentLN',
  EmployeeFirstName: 'EmployeeLastName',
};

/**
 * A null first name leaves the cell empty, while two empty names give 'No employee'. The voicemail
 * box is recognised by its id before the last name is read.
 */
function nameEmployee(line: Line, alias: string): string {
  const firstName = line.read(alias);
  if (firstName === null) return '';
  if (line.read('EmployeeId') === GENERAL_VOICEMAIL_BOX_ID) return 'General voicemail box';
  const lastName = line.read(lastNameAliases[alias] ?? '');
  return `${firstName} ${lastName}`.trim() || 'No employee';
}

/** Calls without a number, campaign or workgroup get a dash, as in the application's tables. */
const MISSING_NAME = '―';

function toCell(scenario: Scenario, line: Line, alias: string, zone: string): string {
  const value = toJsonValue(line.read(alias));
  if (value === null) return '';
  // Numbers are formatted and returned here, so the switch below only sees text.
  if (typeof value === 'number') {
    if (durationAliases.includes(alias)) return formatDuration(value);
    return isPercentage(alias) ? `${formatFigure(value)}%` : formatFigure(value);
  }
  const text = String(value);
  switch (alias) {
    case 'CampaignCreated': {
      // Only the name of a permanently deleted campaign is stored, not its creation date.
      const isDateKnown = Date.parse(text) > 0;
      // A date at or before the start of 1970 counts as unknown. So does text that cannot be
      // parsed, because NaN > 0 is false.
      return isDateKnown ? formatDay(text, zone) : '';
    }
    case 'BusinessNumber':
      // `||` also replaces an empty text with the dash. Null never gets this far, because it has
      // already given an empty cell.
      return formatNumberOfCompany(scenario, text) || MISSING_NAME;
    case 'CampaignName':
    case 'WorkgroupName':
      return text || MISSING_NAME;
    default:
      // Percentages that are already text, such as "12.3456%", arrive here and not in the branch
      // for numbers. Only their digits are replaced, so the sign stays.
      return roundIfPercentage(text);
  }
}

/** Rounds percentages such as "12.3456%". Returns all other texts unchanged. */
const roundIfPercentage = (text: string): string =>
  text.replace(/^\d+\.\d+(?=%$)/, (figure) => formatFigure(Number(figure)));

/** Creates a CSV file with the same titles and values as the application's table. */
export function exportLines(
  scenario: Scenario,
  aliases: string[],
  lines: Line[],
  zone: string,
): string {
  // Last names appear in the "Employee" column, so their own columns are removed. The alias alone
  // decides this, so a last name is only exported if its first-name alias is requested too.
  const isLastName = (alias: string) => Object.values(lastNameAliases).includes(alias);
  const columns = aliases.filter((alias) => !isLastName(alias));
  const showsFullName = (alias: string) => firstNameAliases.includes(alias);
  const header = columns.map((alias) => (showsFullName(alias) ? 'Employee' : toTitle(alias)));
  const toRow = (line: Line): string[] =>
    columns.map((alias) =>
      showsFullName(alias) ? nameEmployee(line, alias) : toCell(scenario, line, alias, zone),
    );
  // The header and the rows are both built from `columns`, which keeps titles and values aligned.
  // Without lines, the header is still passed on.
  return toCsv([header, ...lines.map(toRow)]);
}
