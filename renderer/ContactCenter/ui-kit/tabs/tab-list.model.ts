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
  /** The tooltip shows only while the tab is selected. */
  tooltip?: TooltipContent;
  tooltipForDisabled?: TooltipContent;
  testId?: string;
  slots?: TabSlot[];
};

/** Returns the index of the next enabled tab. The search continues at the other end of the row. */
export function findNextTab(
  tabs: readonly { disabled?: boolean }[],
  start: number,
  step: 1 | -1,
): number {
  const { length } = tabs;
  for (let distance = 1; distance < length; distance++) {
    const index = (start + step * distance + length * distance) % length;
    if (!tabs[index]?.disabled) return index;
  }
  return start;
}
