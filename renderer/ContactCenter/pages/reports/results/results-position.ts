import { Service, signal } from '@angular/core';
import { deepEqual } from '@core/utils/object-utils.model';

/**
 * Remembers the table's height and scroll position for the next table. A new table is created
 * whenever the user opens another page of the report, changes the sorting or refreshes the report.
 */
@Service()
export class ResultsPosition {
  /**
   * The previous table's height in px. The new table uses it to render all visible rows at once.
   */
  height?: number;

  private readonly lastPosition = signal({ reportId: '', left: 0 }, { equal: deepEqual });

  /** `left` is the horizontal scroll position in px. */
  remember(reportId: string, left: number): void {
    this.lastPosition.set({ reportId, left });
  }

  recall(reportId: string): number {
    const lastPosition = this.lastPosition();
    return reportId === lastPosition.reportId ? lastPosition.left : 0;
  }
}
