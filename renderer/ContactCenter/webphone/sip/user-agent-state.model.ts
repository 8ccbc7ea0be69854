/**
 * The states of the connection to the telephone platform:
 *
 *   idle ──► connecting ──► connected ⇄ registered
 *                 │             ▲  │         │
 *                 │             │  ▼         │
 *                 └─────────► recovering ◄───┘
 *
 * In the state "recovering" the library reconnects by itself. Every state can change to "stopped",
 * which is final.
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

/** Ignores impossible steps, because the library reports some events twice or late. */
export const nextUserAgentState = (state: UserAgentState, step: UserAgentStep): UserAgentState =>
  steps[state][step] ?? state;
