import type { SessionSupervisionMode } from '@core/realtime/interaction-event.model';

/** A row of the contact screen. It only names whom it shows, as a list may have thousands. */
export type ContactScreenNumber = { styleType?: 'base' | 'modern' } & (
  | { type: 'user'; guid: string }
  /** Of a client with an `interactionId` the name is looked up. */
  | { type: 'contact'; number: string; name?: string; interactionId?: string }
);

export type ContactScreenGroup = {
  title?: string;
  iconRole?: SessionSupervisionMode;
  numbers: readonly ContactScreenNumber[];
};
