/*
 * Checks which toast `findVisibleToast` chooses from a list in opening order. Each toast's message
 * doubles as its id, and the cases compare only the message.
 */
import { findVisibleToast, type ToastItem, type ToastOptions } from './toast.model';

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
const seen = (item: ToastItem): ToastItem => ({ ...item, hasBeenSeen: true });

// An action adds 1 to the priority, so `undo` has 2 + 1 = 3 and ties with `warning`. The sort is
// stable, so the one opened first wins. `failed` has 5 + 1 = 6, but loses even to `info` with 1
// once it has been seen.
it.each<[behaviour: string, visible: string | undefined, opened: ToastItem[]]>([
  ['shows nothing without toasts', undefined, []],
  ['shows the most urgent toast', 'warning', [info, warning]],
  ['shows the first of two equally urgent toasts', 'warning', [warning, undo]],
  ['prefers a toast with a button', 'undo', [toast('done', 'success'), undo]],
  ['prefers a new toast to a more urgent one that has been seen', 'info', [seen(failed), info]],
  ['prefers a new toast with a button to one that has been seen', 'undo', [seen(failed), undo]],
  ['shows the newest toast when all have been seen', 'undo', [seen(failed), seen(undo)]],
])('%s', (_, visible, opened) => expect(findVisibleToast(opened)?.message).toBe(visible));
