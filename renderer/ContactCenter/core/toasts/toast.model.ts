const priorities = { neutral: 0, info: 1, success: 2, warning: 3, error: 5 };
export type ToastKind = keyof typeof priorities;

export type ToastOptions = {
  action?: { label: string; handler: () => void };
  /** Keeps the toast until the user closes it. */
  preventAutoclose?: boolean;
  /** Called once when the toast was removed by the user or after its time. */
  closed?: (result: ToastResult) => void;
};

/** Whether the toast was closed by its action. */
export type ToastResult = { useActionHandler: boolean };

export type ToastItem = { id: string; kind: ToastKind; message: string; options?: ToastOptions };

const priorityOf = ({ kind, options }: ToastItem): number =>
  priorities[kind] + (options?.action ? 1 : 0);

/** Sorts toasts by their urgency, the most urgent first. */
export const byPriority = (left: ToastItem, right: ToastItem): number =>
  priorityOf(right) - priorityOf(left);

export const closesByItself = ({ options }: ToastItem): boolean =>
  !options?.action && !options?.preventAutoclose;
