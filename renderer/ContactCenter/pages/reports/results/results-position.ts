import { Service, signal } from '@angular/core';
import { deepEqual } from '@core/utils/object-utils.model';

/**
 * Remembers the height and the scroll position of the results, because a new table is created for
 * each page, sorting and refresh.
 */
@Service()
export class ResultsPosition {
  /** The height of the last table in px. The next table uses it to render all visible rows at once. */
  height?: number;

  private readonly lastPosition = signal({ reportId: '', left: 0 }, { equal: deepEqual });

  /** Expects the distance from the left in px. */
  remember(reportId: string, left: number): void {
    this.lastPosition.set({ reportId, left });
  }

  recall(reportId: string): number {
    const lastPosition = this.lastPosition();
    return reportId === lastPosition.reportId ? lastPosition.left : 0;
  }
}
