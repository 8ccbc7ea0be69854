const priorities = { neutral: 0, info: 1, success: 2, warning: 3, error: 5 };
export type ToastKind = keyof typeof priorities;

export type ToastOptions = {
  action?: { label: string; handler: () => void };
  /** Keeps the toast until the user closes it. */
  preventAutoclose?: boolean;
  /** Set if the toast names the cause of failures that have no text of their own. */
  explainsFailures?: boolean;
  /** Called once when the toast was removed by the user or after its time. */
  closed?: (result: ToastResult) => void;
};

/** Whether the toast was closed by its action. */
export type ToastResult = { useActionHandler: boolean };

export type ToastItem = {
  id: string;
  kind: ToastKind;
  message: string;
  options?: ToastOptions;
  /** Set on a toast that stays, once it has been in view for its time. */
  givesWay?: boolean;
};

const priorityOf = ({ kind, options }: ToastItem): number =>
  priorities[kind] + (options?.action ? 1 : 0);

export const closesByItself = ({ options }: ToastItem): boolean =>
  !options?.action && !options?.preventAutoclose;

/**
 * Returns the toast to show, out of all toasts in the order in which they were opened. The most
 * urgent one comes first; those that give way come after all others, the newest first.
 */
export const findToastInFront = (toasts: readonly ToastItem[]): ToastItem | undefined =>
  toasts
    .filter(({ givesWay }) => !givesWay)
    .toSorted((left, right) => priorityOf(right) - priorityOf(left))[0] ?? toasts.at(-1);
