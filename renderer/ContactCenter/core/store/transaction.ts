type Announcement = () => void;

const waiting = new Set<Announcement>();
let openTransactions = 0;
let isAnnouncing = false;

/**
 * Groups changes of any stores: those who follow them are woken once, when the work returns.
 * Of asynchronous work only the part before its first `await` is grouped.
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

/** Runs the announcement once after the outermost transaction, however often it is asked for. */
export function announceAfterTransaction(announcement: Announcement): void {
  waiting.add(announcement);
  announceWaiting();
}

function announceWaiting(): void {
  // What a woken subscriber writes joins the end of the round, so that all hear the changes in one order.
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
