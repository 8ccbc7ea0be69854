import type { SessionSupervisionMode } from '@core/realtime/interaction-event.model';

/**
 * A person in the contact list. Most details are looked up only when the row is rendered, because
 * the list can have thousands of rows.
 */
export type ContactScreenNumber = {
  /** A "modern" row shows the colleague's role below the name instead of the phone number. */
  styleType?: 'base' | 'modern';
} & (
  | { type: 'user'; guid: string }
  /** If there is an `interactionId`, the row uses it to look up the client's name. */
  | { type: 'contact'; number: string; name?: string; interactionId?: string }
);

export type ContactScreenGroup = {
  title?: string;
  iconRole?: SessionSupervisionMode;
  numbers: readonly ContactScreenNumber[];
};
