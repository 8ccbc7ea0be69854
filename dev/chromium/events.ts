import type { Event } from 'electron';
import type { EventEmitter } from 'node:events';

/** Emits an event as Electron does. Returns true if a listener has called `preventDefault`. */
export function emitEvent(
  emitter: EventEmitter,
  name: string,
  details: object = {},
  ...values: unknown[]
): boolean {
  let defaultPrevented = false;
  const event: Event = {
    ...details,
    preventDefault: () => {
      defaultPrevented = true;
    },
    get defaultPrevented() {
      return defaultPrevented;
    },
  };
  emitter.emit(name, event, ...values);
  return defaultPrevented;
}
