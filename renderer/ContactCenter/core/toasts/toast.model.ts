const priorities = { neutral: 0, info: 1, success: 2, warning: 3, error: 5 };
export type ToastKind = keyof typeof priorities;

export type ToastOptions = {
  action?: { label: string; handler: () => void };
  /** Whether the toast stays open until the user closes it. */
  preventAutoclose?: boolean;
  /** Whether the toast explains why requests fail. It then replaces the general error toasts. */
  explainsFailures?: boolean;
  /** Called when the user closes the toast or clicks its action, and when the toast times out. */
  closed?: (result: ToastResult) => void;
};

/** `useActionHandler` is true if the user has clicked the toast's action button. */
export type ToastResult = { useActionHandler: boolean };

export type ToastItem = {
  id: string;
  kind: ToastKind;
  message: string;
  options?: ToastOptions;
  /** Whether the toast has been visible for 5 seconds, so that a new toast can replace it. */
  hasBeenSeen?: boolean;
};

const priorityOf = ({ kind, options }: ToastItem): number =>
  priorities[kind] + (options?.action ? 1 : 0);

export const closesByItself = ({ options }: ToastItem): boolean =>
  !options?.action && !options?.preventAutoclose;

/**
 * Only one toast is visible at a time. Returns the most urgent one that the user hasn't seen yet,
 * or the newest one if all have been seen. `toasts` are in the order in which they were opened.
 */
export function findVisibleToast(toasts: readonly ToastItem[]): ToastItem | undefined {
  const [mostUrgentToast] = toasts
    .filter(({ hasBeenSeen }) => !hasBeenSeen)
    .toSorted((left, right) => priorityOf(right) - priorityOf(left));
  const newestToast = toasts.at(-1);
  return mostUrgentToast ?? newestToast;
}
