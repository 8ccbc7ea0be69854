import type { SessionSupervisionMode } from '@core/realtime/interaction-event.model';

/**
 * A person in the contact list. The list can have thousands of
 * rows, so each row looks up most of its details itself.
 */
export type ContactScreenNumber = { styleType?: 'base' | 'modern' } & (
  | { type: 'user'; guid: string }
  /** If there is an `interactionId`, the row uses it to look up the client's name. */
  | { type: 'contact'; number: string; name?: string; interactionId?: string }
);

export type ContactScreenGroup = {
  title?: string;
  iconRole?: SessionSupervisionMode;
  numbers: readonly ContactScreenNumber[];
};
