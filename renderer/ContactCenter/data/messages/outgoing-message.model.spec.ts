/*
 * Checks with tables the rules behind the outbox: which step follows from a state and an event,
 * and what is left of the field once a sent text is taken out.
 */
import {
  nextStep,
  type OutgoingMessageEvent,
  type OutgoingMessageState,
  type OutgoingMessageStep,
  removeMessageText,
} from './outgoing-message.model';

// `undefined` means that the event has no effect in that state. A step without `fieldText` leaves
// the field alone, as when a returned message is sent again and becomes `repeated`.
it.each<[OutgoingMessageState, OutgoingMessageEvent, OutgoingMessageStep | undefined]>([
  ['new', 'sent', { state: 'sending', fieldText: 'removed' }],
  ['new', 'sent-again', { state: 'checking', fieldText: 'removed' }],
  ['checking', 'earlier-lost', { state: 'sending' }],
  ['checking', 'check-stopped', { state: 'ended', fieldText: 'put back' }],
  // No effect, because the event is about an earlier message with the same text.
  ['checking', 'delivered', undefined],
  ['sending', 'delivered', { state: 'ended' }],
  ['sending', 'refused', { state: 'ended', fieldText: 'put back' }],
  ['sending', 'unanswered', { state: 'returned', fieldText: 'put back' }],
  ['returned', 'sent-again', { state: 'repeated' }],
  ['returned', 'delivered', { state: 'ended', fieldText: 'removed' }],
  ['returned', 'deleted', { state: 'ended' }],
  ['returned', 'earlier-lost', undefined],
  ['repeated', 'earlier-lost', { state: 'ended' }],
  ['repeated', 'check-stopped', { state: 'returned' }],
  ['repeated', 'delivered', { state: 'ended' }],
  ['repeated', 'deleted', undefined],
])('a message that is %s and then %s', (state, event, step) =>
  expect(nextStep(state, event)).toEqual(step),
);

// One copy is removed together with its line break, so "Hello\nHello" leaves "Hello". "Helloween"
// stays whole because the match ends inside a word.
it.each([
  ['Hello', 'Hello', ''],
  [' Hello\n', 'Hello', ''],
  ['Hello, Ann', 'Hello', ', Ann'],
  ['Hello\nHello', 'Hello', 'Hello'],
  ['Helloween', 'Hello', 'Helloween'],
  ['Good morning\nHello\nAnd', 'Hello', 'Good morning\nAnd'],
  ['Hallo', 'Hello', 'Hallo'],
  ['And', '', 'And'],
])('removes from "%s" the sent text "%s"', (fieldText, sent, rest) =>
  expect(removeMessageText(fieldText, sent)).toBe(rest),
);
