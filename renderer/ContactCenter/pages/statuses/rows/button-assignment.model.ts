import type { TooltipContent } from '@ui-kit/tooltip/tooltip.model';

/** Which parts a status row has, and which of these parts the user can use. */
export type ButtonAssignmentSettings = {
  /** `disabled` greys out the drag handle. */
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
