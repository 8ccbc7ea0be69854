/*
 * Decides which pairs of breakdowns are valid, why a choice is blocked and how a selection is
 * named. Combinations have a direction: each primary id leads to the secondary ids that may follow
 * it. Building the lists asks for an obstacle per breakdown and turns it into a disabled choice
 * with a tooltip, while choosing a primary and swapping rely on the same pair check. The functions
 * return new values and leave their arguments unchanged.
 */
import type { BreakdownPair } from '@data/reports/report.model';
import type { ReportBreakdowns, ReportColumnGroup } from '@data/reports/report-profile.model';

type Breakdown = ReportColumnGroup['columns'][number];
export type BreakdownRank = 'primary' | 'secondary';

export type BreakdownChoice = {
  /** The id of the breakdown, or undefined for the choice "None". */
  id: string | undefined;
  name: string;
  isDisabled: boolean;
  /**
   * Holds the obstacle if there is one, otherwise the description of the breakdown.
   */
  tooltip?: string;
};
export type BreakdownChoices = { id: string; name: string; choices: BreakdownChoice[] };

export type BreakdownRules = {
  groups: readonly ReportColumnGroup[];
  breakdowns: ReportBreakdowns;
  periodInDays: number | null;
};

export const NONE_TITLE = 'None';
const sameTooltip = 'Invalid combination. The primary and secondary breakdowns cannot be the same.';
const noPrimaryTooltip =
  'With None as the primary breakdown, secondary breakdowns aren’t available.';
const incompatibleTooltip = 'Invalid combination. Use other available options instead.';

/**
 * A missing key equals an undefined one, so {} is the same pair as one with both ids undefined.
 */
export const isSamePair = (left: BreakdownPair, right: BreakdownPair): boolean =>
  left.primary === right.primary && left.secondary === right.secondary;

/**
 * A primary breakdown alone is allowed, but a pair without one is not, even if it is empty. A
 * primary id with no entry in combinations accepts no secondary breakdown.
 */
export const isAllowedPair = (
  { primary, secondary }: BreakdownPair,
  { combinations }: ReportBreakdowns,
): boolean => !!primary && (!secondary || !!combinations[primary]?.includes(secondary));

/** Selects a primary breakdown. Removes a secondary breakdown that can't be combined with it. */
export function choosePrimary(
  primary: string | undefined,
  { secondary }: BreakdownPair,
  breakdowns: ReportBreakdowns,
): BreakdownPair {
  const pair = { primary, secondary };
  // Choosing "None" also ends here: without a primary the pair isn't allowed, so the secondary is
  // cleared too.
  return isAllowedPair(pair, breakdowns) ? pair : { primary, secondary: undefined };
}

export const swap = ({ primary, secondary }: BreakdownPair): BreakdownPair => ({
  primary: secondary,
  secondary: primary,
});

/**
 * Needs a secondary breakdown, because it becomes the primary one. The pair is checked after the
 * exchange, since a valid pair can be invalid the other way round.
 */
export const canSwap = (pair: BreakdownPair, breakdowns: ReportBreakdowns): boolean =>
  !!pair.secondary && isAllowedPair(swap(pair), breakdowns);

/** Returns the reason why the breakdown can't be chosen, or null if it can be. */
function findObstacle(
  id: string,
  rank: BreakdownRank,
  pair: BreakdownPair,
  { breakdowns, periodInDays }: BreakdownRules,
): string | null {
  const isPrimary = rank === 'primary';
  // Comes first because it blocks the whole secondary list for one reason, whatever the id.
  if (!isPrimary && !pair.primary) return noPrimaryTooltip;
  const otherBreakdown = isPrimary ? pair.secondary : pair.primary;
  if (id === otherBreakdown) return sameTooltip;
  const limit = breakdowns.limitsInDays[id];
  // The limit itself is still allowed: with a limit of 30, a period of 30 days passes and 31 is
  // blocked. Without a limit or a known period, the check is skipped.
  if (limit && periodInDays && limit < periodInDays) {
    return `Select a period within ${limit} days to use this breakdown`;
  }
  // A primary breakdown that doesn't fit the secondary one stays selectable, because choosePrimary
  // then removes the secondary.
  if (isPrimary) return null;
  return isAllowedPair({ ...pair, secondary: id }, breakdowns) ? null : incompatibleTooltip;
}

/**
 * Returns the breakdowns in groups. The first group starts with "None", unless the report needs a
 * primary breakdown.
 */
export function getBreakdownChoices(
  rank: BreakdownRank,
  pair: BreakdownPair,
  rules: BreakdownRules,
): BreakdownChoices[] {
  const isOfferedForRank = ({ id }: Breakdown) => rules.breakdowns[rank].includes(id);
  const toChoice = ({ id, name, description }: Breakdown): BreakdownChoice => {
    const obstacle = findObstacle(id, rank, pair, rules);
    return { id, name, isDisabled: !!obstacle, tooltip: obstacle ?? description };
  };
  const noneChoice: BreakdownChoice = {
    id: undefined,
    name: NONE_TITLE,
    isDisabled: rank === 'secondary' && !pair.primary,
  };
  // Empty groups must go before the index is used. Otherwise "None" could be put into a group that
  // is then dropped, and be missing from the list.
  return rules.groups
    .filter(({ type }) => type === 'breakdown')
    .map((group) => ({ ...group, columns: group.columns.filter(isOfferedForRank) }))
    .filter(({ columns }) => columns.length > 0)
    .map(({ id, name, allowedNone, columns }, index) => {
      const choices = columns.map(toChoice);
      const isFirstGroup = index === 0;
      const isBreakdownOptional = rank === 'secondary' || allowedNone;
      const beginsWithNone = isFirstGroup && isBreakdownOptional;
      return { id, name, choices: beginsWithNone ? [noneChoice, ...choices] : choices };
    });
}

/** Returns the names of the selected breakdowns, or null if the default breakdowns are selected. */
export function describePair(
  pair: BreakdownPair,
  defaultPair: BreakdownPair,
  groups: readonly ReportColumnGroup[],
): string | null {
  if (isSamePair(pair, defaultPair)) return null;
  const columns = groups
    .filter(({ type }) => type === 'breakdown')
    .flatMap((group) => group.columns);
  // An undefined or unknown id has no name. As the primary it is shown as "None", and as the
  // secondary it is left out of the title.
  const findName = (id: string | undefined) => columns.find((column) => column.id === id)?.name;
  const primaryName = findName(pair.primary) ?? NONE_TITLE;
  const secondaryName = findName(pair.secondary);
  return secondaryName ? `${primaryName}, ${secondaryName}` : primaryName;
}
