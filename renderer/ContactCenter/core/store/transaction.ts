/** Notifies the subscribers of one store. */
type Notification = () => void;

const pendingNotifications = new Set<Notification>();
let openTransactions = 0;
let isNotifying = false;

/**
 * Groups changes to stores, so that subscribers are notified only once, after `work` has returned.
 * In an async function, only the changes before the first `await` are grouped.
 */
export function transaction<Result>(work: () => Result): Result {
  openTransactions += 1;
  try {
    return work();
  } finally {
    openTransactions -= 1;
    runPendingNotifications();
  }
}

/** Calls `notification` once after the outermost transaction, or immediately if there is none. */
export function notifyAfterTransaction(notification: Notification): void {
  pendingNotifications.add(notification);
  runPendingNotifications();
}

function runPendingNotifications(): void {
  // A subscriber may change a store while this loop runs. The loop then notifies that store's
  // subscribers at the end, so that all subscribers see the changes in the same order.
  if (openTransactions > 0 || isNotifying) return;
  isNotifying = true;
  try {
    for (const notifySubscribers of pendingNotifications) {
      pendingNotifications.delete(notifySubscribers);
      notifySubscribers();
    }
  } finally {
    isNotifying = false;
  }
}
