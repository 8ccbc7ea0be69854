import type { SessionSupervisionMode } from '@core/realtime/interaction-event.model';

/** A row of the contact screen. Of a colleague only the guid is kept; name and number are looked up. */
export type ContactScreenNumber = { styleType?: 'base' | 'modern' } & (
  { type: 'contact'; name?: string; number: string } | { type: 'user'; guid: string }
);

export type ContactScreenGroup = {
  title?: string;
  iconRole?: SessionSupervisionMode;
  numbers: readonly ContactScreenNumber[];
};
