import type { SessionSupervisionMode } from '@core/realtime/interaction-event.model';

/**
 * A person in the contact list. The row looks up most details itself, because the
 * list may have thousands of rows.
 */
export type ContactScreenNumber = { styleType?: 'base' | 'modern' } & (
  | { type: 'user'; guid: string }
  /** With an `interactionId`, the row looks up the client's name. */
  | { type: 'contact'; number: string; name?: string; interactionId?: string }
);

export type ContactScreenGroup = {
  title?: string;
  iconRole?: SessionSupervisionMode;
  numbers: readonly ContactScreenNumber[];
};
