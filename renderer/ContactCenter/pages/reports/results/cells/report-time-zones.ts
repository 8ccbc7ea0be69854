import { inject, Injector, Service, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ReportsViewQuery } from '@data/reports/preferences/reports-view.query';

/** Caches the time zone of each report, so that the cells don't have to look it up. */
@Service({ autoProvided: false })
export class ReportTimeZones {
  private readonly reportsViewQuery = inject(ReportsViewQuery);
  private readonly injector = inject(Injector);
  private readonly timeZonesByReport = new Map<string, Signal<string | undefined>>();

  /** The signal is undefined until the time zone has been loaded. */
  get(reportId: string): Signal<string | undefined> {
    const cachedTimeZone = this.timeZonesByReport.get(reportId);
    if (cachedTimeZone) return cachedTimeZone;
    const timeZone$ = this.reportsViewQuery.selectTimeZoneId(reportId);
    const timeZone = toSignal(timeZone$, { injector: this.injector });
    this.timeZonesByReport.set(reportId, timeZone);
    return timeZone;
  }
}
