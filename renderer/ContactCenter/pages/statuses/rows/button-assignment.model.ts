import type { TooltipContent } from '@ui-kit/tooltip/tooltip.model';

/** What a row shows and allows. */
export type ButtonAssignmentSettings = {
  /** `disabled` shows the handle pale. */
  drag: { allow: boolean; disabled: boolean };
  input: {
    autofocus: boolean;
    readonly: boolean;
    placeholder: string;
    minLength: number;
    maxLength: number;
  };
  edit: { allow: boolean };
  delete: { allow: boolean; disabled?: boolean; disabledTooltip?: string };
  check?: { disabled: boolean; tooltip?: string; disabledTooltip?: string };
  selector: { disabled: boolean; tooltip?: string; disabledTooltip?: TooltipContent };
};
