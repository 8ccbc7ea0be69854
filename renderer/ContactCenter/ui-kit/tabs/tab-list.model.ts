import type { Type } from '@angular/core';
import type { TooltipContent } from '@ui-kit/tooltip/tooltip.model';

export type TabVariant = 'bordered' | 'solid';

export type TabIcon = {
  id: string;
  icon: Type<unknown>;
  inputs?: Record<string, unknown>;
  /** The size in px. The default is 16. */
  size?: number;
  variant?: 'bordered' | 'filled' | 'emphasized';
  /** "preserve" keeps the icon's own colour. */
  color?: string;
};

export type TabSlot = { component: Type<unknown>; inputs?: Record<string, unknown> };

export type TabListTab = {
  id: string;
  label: string;
  /** The id of the panel that the tab shows. */
  contentId: string;
  disabled?: boolean;
  icons?: TabIcon[];
  count?: number | null;
  /** Shown only while the tab is selected. */
  tooltip?: TooltipContent;
  tooltipForDisabled?: TooltipContent;
  testId?: string;
  slots?: TabSlot[];
};

/** Returns the index of the next enabled tab, wrapping around at the end of the row. */
export function findNextTab(
  tabs: readonly { disabled?: boolean }[],
  startIndex: number,
  step: 1 | -1,
): number {
  for (let distance = 1; distance < tabs.length; distance++) {
    const index = wrapIndex(startIndex + step * distance, tabs.length);
    if (!tabs[index]?.disabled) return index;
  }
  return startIndex;
}

/** Wraps around at both ends. With a length of 3, the index 3 becomes 0, and -1 becomes 2. */
const wrapIndex = (index: number, length: number): number => ((index % length) + length) % length;
