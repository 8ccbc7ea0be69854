/*
 * Connects the status button to the stores for one user. The target user comes from the input or,
 * without one, from the current user, and both the active status and the right to edit follow that
 * target. The button is rendered only when the active status and the catalog are available. A
 * choice goes to the service, and the new status comes back through the queries rather than being
 * set here.
 */
import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { deepEqual } from '@core/utils/object-utils.model';
import { combineLatest, type Observable, of, startWith, switchMap } from 'rxjs';
import { UserAccessControlService } from '../../access/user-access-control.service';
import { UsersQuery } from '../../users/users.query';
import { ActiveStatusesQuery } from '../active-statuses.query';
import { ActiveStatusesService } from '../active-statuses.service';
import { MainStatusesQuery } from '../main-statuses.query';
import {
  type StatusSelectorVariant,
  StatusSelectorViewComponent,
} from './status-selector-view.component';

/** Shows and changes a user's status: by default, the status of the signed-in user. */
@Component({
  selector: 'app-status-selector',
  imports: [StatusSelectorViewComponent],
  template: `
    @if (active(); as active) {
      @if (list(); as list) {
        <app-status-selector-view
          [list]="list"
          [activeId]="active.id"
          [activeInnerPresence]="active.innerPresence"
          [variant]="variant()"
          [readonly]="readonly() || !mayEdit()"
          [time]="active.time"
          [untilTime]="active.untilTime"
          (selected)="changeStatus(active.userGuid, $event)"
        />
      }
    }
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
  `,
})
export class StatusSelectorComponent {
  readonly variant = input<StatusSelectorVariant>('default');
  readonly userGuid = input<string>();
  readonly readonly = input(false, { transform: booleanAttribute });

  private readonly activeStatusesQuery = inject(ActiveStatusesQuery);
  private readonly activeStatusesService = inject(ActiveStatusesService);
  private readonly mainStatusesQuery = inject(MainStatusesQuery);
  private readonly userAccessControlService = inject(UserAccessControlService);
  private readonly usersQuery = inject(UsersQuery);

  /**
   * `switchMap` drops the streams of the former user when the input changes. The streams built on
   * it also begin with null or false for each new target, so data and rights of one user are not
   * carried over to the next.
   */
  private readonly target$ = toObservable(this.userGuid).pipe(
    switchMap((guid) => (guid ? of(guid) : this.usersQuery.selectCurrentUserId())),
  );
  /** Null until the catalog and the active statuses are first loaded. */
  protected readonly active = toSignal(
    this.target$.pipe(
      switchMap((userGuid) =>
        combineLatest({
          userGuid: of(userGuid),
          id: this.activeStatusesQuery.selectMain(userGuid),
          innerPresence: this.activeStatusesQuery.selectInnerPresence(userGuid),
          time: this.activeStatusesQuery.selectTime(userGuid),
          untilTime: this.activeStatusesQuery.selectUntilTime(userGuid),
        }).pipe(startWith(null)),
      ),
    ),
    { equal: deepEqual },
  );
  /**
   * Undefined until the query first emits, which keeps the button out of the template.
   */
  private readonly statuses = toSignal(this.mainStatusesQuery.selectStatuses());
  /**
   * Looked up by id in the store rather than in `statuses`, so that a deleted status can still be
   * found and added to the list below.
   */
  private readonly activeStatus = this.mainStatusesQuery.selectSignal((statuses) =>
    statuses.getEntity(this.active()?.id ?? ''),
  );
  /** Includes the active status even if it was deleted. Otherwise, the button would disappear. */
  protected readonly list = computed(() => {
    // `concat` returns a new array and leaves the one from the store untouched. While the catalog
    // is undefined, the result stays undefined as well, even if the active status is known.
    const statuses = this.statuses();
    const active = this.activeStatus();
    return active?.isDeleted ? statuses?.concat(active) : statuses;
  });

  /**
   * Starts with false for each target, so the selector is read-only until the rights are known. A
   * missing value is treated the same way by `!mayEdit()` in the template.
   */
  protected readonly mayEdit = toSignal(
    this.target$.pipe(switchMap((guid) => this.selectMayEdit(guid).pipe(startWith(false)))),
  );

  /**
   * The guid comes from the displayed `active` object instead of the input, so the change applies
   * to the user whose status is on screen. The promise is deliberately not awaited, so nothing
   * here reacts to its result.
   */
  protected changeStatus(userGuid: string, statusId: string): void {
    void this.activeStatusesService.toggleMain(userGuid, statusId);
  }

  /**
   * Users may always change their own status, whatever their role. For others the decision depends
   * on the role, and a user without a loaded role gives false. `switchMap` asks again when the
   * role or the current user changes and drops the older answer.
   */
  private selectMayEdit(userGuid: string): Observable<boolean> {
    const role$ = this.usersQuery.selectEntity(userGuid, ({ role }) => role);
    return combineLatest([this.activeStatusesQuery.isCurrentUser(userGuid), role$]).pipe(
      switchMap(([isCurrentUser, role]) => {
        if (isCurrentUser) return of(true);
        return role ? this.userAccessControlService.mayEditUserProfile(role) : of(false);
      }),
    );
  }
}
