import { Service, signal } from '@angular/core';
import { deepEqual } from '@core/utils/object-utils.model';

/**
 * Keeps what the next table of a report needs to begin like the last one: it is created anew with
 * each page, sorting and refresh.
 */
@Service()
export class ResultsPosition {
  /** How high the last table was, in px, so that the next one begins with all its visible rows. */
  height?: number;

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
