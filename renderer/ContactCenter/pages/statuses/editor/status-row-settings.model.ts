/*
 * Translates the rules for editing statuses into settings for the controls of a row. Three things
 * decide the result: the user's permission, whether the status is a system or saved one, and
 * whether another visible status shares its presence. The function only reads the draft, so it
 * must be called again after each change. The row for a new status uses fixed settings instead.
 */
import {
  InnerPresenceLabels,
  isSelectableAny,
  type MainStatus,
  presenceDescription,
} from '@data/statuses/main-status.model';
import type { ButtonAssignmentSettings } from '../rows/button-assignment.model';
import {
  hasVisibleAlternative,
  isAutomaticStatus,
  MAX_STATUS_NAME_LENGTH,
  MIN_STATUS_NAME_LENGTH,
  type StatusesDraft,
} from './statuses-draft.model';

export const LOW_PERMISSIONS_TEXT =
  "You don't have permission to create new statuses, contact your administrator for assistance.";
const lastVisibleText =
  'At least one visible status with the same property must remain to hide this status';

/**
 * Shared by existing and new rows, so the same length limits apply to both.
 */
const nameField = {
  placeholder: 'Add status name...',
  minLength: MIN_STATUS_NAME_LENGTH,
  maxLength: MAX_STATUS_NAME_LENGTH,
};

export function getStatusSettings(
  status: MainStatus,
  draft: StatusesDraft,
  { mayEdit, isSaved }: { mayEdit: boolean; isSaved: boolean },
): ButtonAssignmentSettings {
  const { isSystem, systemPresence } = status;
  const isVisible = isSelectableAny(status);
  const hasAlternative = hasVisibleAlternative(draft, status);
  // Applies only to visible statuses. A hidden status without a visible alternative can still be
  // switched on again, which is how a presence gets a visible status back.
  const mustStayVisible = isVisible && !hasAlternative;
  // Being a system status isn't enough to block renaming. "Available" can be renamed, but "On a
  // call", which the system sets, can't.
  const isAutomaticSystemStatus = isSystem && isAutomaticStatus(status);
  const mayRename = mayEdit && !isAutomaticSystemStatus;
  // The presence of a custom status can be chosen only until the status is first saved.
  const isPresenceFixed = isSystem || isSaved;
  const presenceTooltip = {
    title: `${InnerPresenceLabels[systemPresence]} property`,
    body: presenceDescription(systemPresence),
  };
  // A selector can be locked for two reasons. A fixed presence comes first, because making another
  // status visible wouldn't unlock it.
  const presenceLockTooltip = isPresenceFixed ? presenceTooltip : lastVisibleText;
  // Without permission, every change is blocked. For the switch and the selector, the permission
  // text then replaces the other explanations.
  return {
    drag: { allow: mayEdit && !isSystem, disabled: !mayEdit },
    input: { ...nameField, autofocus: false, readonly: !mayRename },
    edit: { allow: mayRename },
    delete: {
      allow: true,
      disabled: !mayEdit || isSystem || !hasAlternative,
      disabledTooltip:
        isSystem || hasAlternative
          ? 'Default statuses cannot be deleted'
          : 'At least one visible status with the same property is required to delete this status',
    },
    check: {
      disabled: !mayEdit || mustStayVisible,
      tooltip: isVisible ? 'Hide from manual selection' : 'Unhide in manual selection',
      disabledTooltip: mayEdit ? lastVisibleText : LOW_PERMISSIONS_TEXT,
    },
    selector: {
      tooltip: 'Edit',
      disabled: !mayEdit || isPresenceFixed || mustStayVisible,
      disabledTooltip: mayEdit ? presenceLockTooltip : LOW_PERMISSIONS_TEXT,
    },
  };
}

/** Settings for the row in which the user enters the name of a new status. */
export const statusAddSettings: ButtonAssignmentSettings = {
  drag: { allow: true, disabled: true },
  input: { ...nameField, autofocus: true, readonly: false },
  edit: { allow: true },
  delete: { allow: false },
  check: { disabled: true },
  selector: { disabled: true },
};
