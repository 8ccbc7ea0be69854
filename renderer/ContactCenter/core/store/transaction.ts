type Announcement = () => void;

const waiting = new Set<Announcement>();
let openTransactions = 0;
let isAnnouncing = false;

/**
 * Groups changes of any stores. Their subscribers are notified once, when `work` returns. For
 * asynchronous work, only the part before the first `await` is grouped.
 */
export function transaction<Result>(work: () => Result): Result {
  openTransactions += 1;
  try {
    return work();
  } finally {
    openTransactions -= 1;
    announceWaiting();
  }
}

/**
 * Runs the announcement once after the outermost transaction, even if it is requested several
 * times.
 */
export function announceAfterTransaction(announcement: Announcement): void {
  waiting.add(announcement);
  announceWaiting();
}

function announceWaiting(): void {
  // Changes by a notified subscriber are announced at the end, so that all subscribers see the changes
  // in the same order.
  if (openTransactions > 0 || isAnnouncing) return;
  isAnnouncing = true;
  try {
    for (const announcement of waiting) {
      waiting.delete(announcement);
      announcement();
    }
  } finally {
    isAnnouncing = false;
  }
}
