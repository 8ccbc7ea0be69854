import type { ModalProperties } from '@ui-kit/modal/modal.service';

export const discardStatusesChangesTexts: ModalProperties = {
  title: 'Discarding changes',
  description:
    'All unsaved changes will be lost and reset to the current settings.\n Are you sure you want to proceed?',
  confirmText: 'Yes, discard changes',
  cancelText: 'No, go back to edit',
};

/**
 * Identifies the statuses editor in `WindowUnloadController`, which warns about unsaved changes.
 */
export const statusEditorUnloadKey = 'status-editor';
