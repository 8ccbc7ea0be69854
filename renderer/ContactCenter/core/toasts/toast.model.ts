const priorities = { neutral: 0, info: 1, success: 2, warning: 3, error: 5 };
export type ToastKind = keyof typeof priorities;

export type ToastOptions = {
  action?: { label: string; handler: () => void };
  /** Keeps the toast until somebody closes it. */
  preventAutoclose?: boolean;
  /** Told once when the user or the time has removed the toast. */
  closed?: (result: ToastResult) => void;
};

/** Whether the toast was left through its action. */
export type ToastResult = { useActionHandler: boolean };

export type ToastItem = { id: string; kind: ToastKind; message: string; options?: ToastOptions };

const priorityOf = ({ kind, options }: ToastItem): number =>
  priorities[kind] + (options?.action ? 1 : 0);

/** The most urgent first; equal ones keep their order. */
export const byPriority = (left: ToastItem, right: ToastItem): number =>
  priorityOf(right) - priorityOf(left);

export const closesByItself = ({ options }: ToastItem): boolean =>
  !options?.action && !options?.preventAutoclose;
