import type { WebphoneCall } from '../../calls/webphone-call.model';

type ListedCall = Pick<WebphoneCall, 'callid'>;

/** Sorts the active call behind the others, which keep their order. */
export function compareCallsActiveLast(
  activeId: string | null,
  a: ListedCall,
  b: ListedCall,
): number {
  if (a.callid === activeId) return 1;
  return b.callid === activeId ? -1 : 0;
}

export const isSameCallList = (a: readonly ListedCall[], b: readonly ListedCall[]): boolean =>
  a.length === b.length && a.every(({ callid }, position) => callid === b[position]?.callid);
