import { Service } from '@angular/core';

/**
 * Keeps the columns of a report in view. Its table is created anew with each page, sorting and
 * refresh.
 */
@Service()
export class ResultsPosition {
  private reportId = '';
  /** In px. */
  private left = 0;

  keep(reportId: string, left: number): void {
    this.reportId = reportId;
    this.left = left;
  }

  recall(reportId: string): number {
    return reportId === this.reportId ? this.left : 0;
  }
}
