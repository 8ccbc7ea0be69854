import type { SessionSupervisionMode } from '@core/realtime/interaction-event.model';
import { isGuid } from '@core/utils/guid-utils.model';

export type SupervisionTarget = {
  guid: string;
  command: SessionSupervisionMode;
  telNodeId: string;
};

const modes: readonly unknown[] = [
  'Spy',
  'Whisper',
  'BargeIn',
  'Intercept',
] satisfies SessionSupervisionMode[];
const isMode = (value: unknown): value is SessionSupervisionMode => modes.includes(value);

/**
 * Reads global variables. The support team sets them in the browser's console before dialing the echo
 * number. Checks their values, because the id of an HTML element can also create a global variable.
 */
export function readSupervisionTarget(globals: object): SupervisionTarget | null {
  const { guid, command, telNodeId } = globals as Record<string, unknown>;
  if (typeof guid !== 'string' || !isGuid(guid) || !isMode(command)) return null;
  if (typeof telNodeId !== 'string' || !/^[\w.-]+$/.test(telNodeId)) return null;
  return { guid, command, telNodeId };
}
