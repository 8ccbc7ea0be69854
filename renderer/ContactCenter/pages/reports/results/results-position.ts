import { Service, signal } from '@angular/core';
import { deepEqual } from '@core/utils/object-utils.model';

/**
 * Keeps the columns of a report in view. Its table is created anew with each page, sorting and
 * refresh.
 */
@Service()
export class ResultsPosition {
  private readonly kept = signal({ reportId: '', left: 0 }, { equal: deepEqual });

  /** The position in px. */
  keep(reportId: string, left: number): void {
    this.kept.set({ reportId, left });
  }

  recall(reportId: string): number {
    const kept = this.kept();
    return reportId === kept.reportId ? kept.left : 0;
  }
}
