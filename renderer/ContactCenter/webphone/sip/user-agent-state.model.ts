/**
 * The life of the line:
 *
 *   idle ──► connecting ──► connected ⇄ registered
 *                 │             ▲  │         │
 *                 │             │  ▼         │
 *                 └─────────► recovering ◄───┘
 *
 * While it recovers, the library tries again by itself. From everywhere it can be stopped, for good.
 */
export type UserAgentState =
  'idle' | 'connecting' | 'connected' | 'registered' | 'recovering' | 'stopped';
export type UserAgentStep = 'start' | 'connect' | 'register' | 'unregister' | 'lose' | 'stop';

const steps: Record<UserAgentState, Partial<Record<UserAgentStep, UserAgentState>>> = {
  idle: { start: 'connecting', stop: 'stopped' },
  connecting: { connect: 'connected', lose: 'recovering', stop: 'stopped' },
  connected: { register: 'registered', lose: 'recovering', stop: 'stopped' },
  registered: { unregister: 'connected', lose: 'recovering', stop: 'stopped' },
  recovering: { connect: 'connected', stop: 'stopped' },
  stopped: {},
};

/** A step that makes no sense now changes nothing: the library tells some things twice, or late. */
export const nextUserAgentState = (state: UserAgentState, step: UserAgentStep): UserAgentState =>
  steps[state][step] ?? state;
