import { findToastInFront, type ToastItem, type ToastOptions } from './toast.model';

const options: ToastOptions = { action: { label: 'Undo', handler: () => undefined } };
const toast = (message: string, kind: ToastItem['kind'], part?: Partial<ToastItem>): ToastItem => ({
  id: message,
  kind,
  message,
  ...part,
});
const info = toast('info', 'info');
const warning = toast('warning', 'warning');
const undo = toast('undo', 'success', { options });
const failed = toast('failed', 'error', { options });
const seen = (item: ToastItem): ToastItem => ({ ...item, givesWay: true });

it.each<[behaviour: string, inFront: string | undefined, opened: ToastItem[]]>([
  ['shows nothing without toasts', undefined, []],
  ['shows the most urgent one', 'warning', [info, warning]],
  ['shows the first of equally urgent ones', 'warning', [warning, undo]],
  ['counts one with a button as more urgent', 'undo', [toast('done', 'success'), undo]],
  ['lets a less urgent one pass one that gives way', 'info', [seen(failed), info]],
  ['lets one that stays pass another that has been seen', 'undo', [seen(failed), undo]],
  ['brings back the newest of those that gave way', 'undo', [seen(failed), seen(undo)]],
])('%s', (_, inFront, opened) => expect(findToastInFront(opened)?.message).toBe(inFront));
