import type { TabListTab } from '@ui-kit/tabs/tab-list.model';

/**
 * The content of a tab on the contact card: the comment about the client, or the campaign notes.
 */
export type ContactCommentSource = {
  id: 'comment' | 'campaign-note';
  text: string | null;
  loading: boolean;
  /** Whether the user may read the text but not change it. */
  locked?: boolean;
};
export type ContactCommentTab = TabListTab & ContactCommentSource;

const displays = {
  comment: {
    contentId: 'comment-panel',
    label: 'Comment',
    tooltipForDisabled: 'Add a name and save the contact to enable comments and editing',
  },
  'campaign-note': {
    contentId: 'campaign-note-panel',
    label: 'Campaign note',
    tooltip:
      'This note, if available, is synced from the latest campaign record list and may update if a newer one is linked to this number',
  },
};

export const toContactCommentTab = (source: ContactCommentSource): ContactCommentTab => ({
  ...displays[source.id],
  ...source,
  disabled: source.locked && !source.text,
});
