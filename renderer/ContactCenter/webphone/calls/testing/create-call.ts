/*
 * Builds parties and calls for specs from fixed defaults, which the passed `fields` override. The
 * cast lets `createCall` omit fields such as `audioContext`, which then stay undefined.
 */
import { createCallParty } from '../call-party.model';
import type { CallParty, WebphoneCall } from '../webphone-call.model';

/**
 * Goes through `createCallParty` without contacts, so fields that a spec leaves out keep the
 * values from there.
 */
export const createParty = (number: string, fields: Partial<CallParty> = {}): CallParty => ({
  ...createCallParty({ party: number, contacts: [] }, null, [], undefined),
  ...fields,
});

/** Creates an outgoing call that is still ringing and has no audio. */
export const createCall = (fields: Partial<WebphoneCall> = {}): WebphoneCall =>
  ({
    callid: 'call',
    guid: 'guid',
    direction: 'Outgoing',
    supervision: { command: null, parties: {}, interceptorParty: null },
    campaign: null,
    startDate: new Date('2026-03-02T10:00:00Z'),
    lastActiveDate: null,
    connectedDate: null,
    idleDate: null,
    idleReason: null,
    startedParty: null,
    parties: [],
    successor: null,
    target: { number: '+15125550100' },
    parentReferenceId: null,
    isHold: false,
    ...fields,
  }) as WebphoneCall;
