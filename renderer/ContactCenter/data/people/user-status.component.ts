/*
 * Shows a badge with the current status of the member with the given guid. The guid is turned into
 * a stream that selects two values from the statuses query, and the combined result returns to the
 * template as a signal. While that signal is empty, no badge is rendered.
 */
import { booleanAttribute, Component, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { deepEqual } from '@core/utils/object-utils.model';
import { ActiveStatusesQuery } from '../statuses/active-statuses.query';
import { StatusBadgeComponent, type StatusBadgeSize } from '../statuses/status-badge.component';
import { combineLatest, startWith, switchMap } from 'rxjs';

@Component({
  selector: 'app-user-status',
  imports: [StatusBadgeComponent],
  template: `
    @if (status(); as status) {
      <app-status-badge
        [statusId]="status.mainStatusId"
        [innerPresence]="status.innerPresence"
        [size]="size()"
        [dark]="dark()"
      />
    }
  `,
})
export class UserStatusComponent {
  readonly userGuid = input.required<string>();
  readonly size = input.required<StatusBadgeSize>();
  readonly dark = input(false, { transform: booleanAttribute });

  private readonly activeStatusesQuery = inject(ActiveStatusesQuery);
  /**
   * `switchMap` drops the previous member's statuses when the guid changes. `startWith(null)` then
   * hides the badge until both values have arrived, or else the previous member's status would
   * stay visible. `combineLatest` creates a new object each time, so `deepEqual` prevents updates
   * when the contents are the same.
   */
  protected readonly status = toSignal(
    toObservable(this.userGuid).pipe(
      switchMap((guid) =>
        combineLatest({
          mainStatusId: this.activeStatusesQuery.selectMain(guid),
          innerPresence: this.activeStatusesQuery.selectInnerPresence(guid),
        }).pipe(startWith(null)),
      ),
    ),
    { equal: deepEqual },
  );
}
