/*
 * Merges the search text and role inputs into one filter, waits for typing to pause, and applies
 * it to the users that aren't deleted. The resulting `members` feed the row heights, the list
 * state, the selection summary and the `visibleUsers` output. The selection itself lives in
 * `UserActionsController`: a single row writes to `selection$` directly, while select-all is only
 * emitted, so the parent decides whom it covers. The controller also holds the scroll position,
 * which is read once at creation and written back on each scroll.
 */
import { SlicePipe } from '@angular/common';
import { Component, computed, effect, inject, input, output, viewChild } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import { UserListItemComponent } from '@data/people/user-list-item/user-list-item.component';
import type { UserAction, UserActionEvent } from '@data/users/user-actions.model';
import type { User } from '@data/users/user.model';
import { UsersQuery } from '@data/users/users.query';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import { NotFoundResultComponent } from '@ui-kit/empty-results/not-found-result.component';
import {
  NoopCheckboxComponent,
  type NoopCheckboxChange,
} from '@ui-kit/lists/noop-checkbox.component';
import { RowWindowDirective } from '@ui-kit/scroll/row-window.directive';
import { ScrollbarComponent } from '@ui-kit/scroll/scrollbar.component';
import { VScrollDirective } from '@ui-kit/scroll/scroll-edges.directive';
import { concat, debounceTime, map, of, switchMap, timer } from 'rxjs';
import { UserActionsController } from '../actions/user-actions.controller';
import { filterMembers, type MembersFilter, summarizeSelection } from './members-filter.model';

const FILTER_DEBOUNCE_MS = 300;
const PLACEHOLDER_DURATION_MS = 50;
const ROW_HEIGHT = 72;

/** The list of members, with checkboxes to select them for bulk operations. */
@Component({
  selector: 'app-users-checkbox-selector-wide',
  imports: [
    LoadFailureComponent,
    NoopCheckboxComponent,
    NotFoundResultComponent,
    RowWindowDirective,
    ScrollbarComponent,
    SlicePipe,
    UserListItemComponent,
    VScrollDirective,
  ],
  templateUrl: './users-checkbox-selector-wide.component.html',
  styleUrl: './users-checkbox-selector-wide.component.scss',
})
export class UsersCheckboxSelectorWideComponent {
  readonly search = input('');
  readonly roleFilter = input<readonly string[] | null>(null);
  readonly actionClicked = output<UserActionEvent>();
  readonly dialTo = output<string>();
  readonly visibleUsers = output<readonly User[]>();
  readonly selectAll = output<boolean>();

  private readonly userAccessControlService = inject(UserAccessControlService);
  private readonly userActionsController = inject(UserActionsController);
  protected readonly usersQuery = inject(UsersQuery);

  private readonly status = this.usersQuery.selectSignal((users) => users.getValue());
  /**
   * Deleted users are dropped here, so nothing derived from this signal has to check for them. The
   * initial empty array makes `state` report loading until the query emits.
   */
  private readonly users = toSignal(
    this.usersQuery.selectAll({ filterBy: ({ is_deleted: isDeleted }) => !isDeleted }),
    { initialValue: [] },
  );
  protected readonly activeId = this.usersQuery.selectSignal((users) => users.getActiveId());
  private readonly filter = computed((): MembersFilter => ({
    roles: this.roleFilter(),
    substr: this.search(),
  }));
  /**
   * The filter that is applied to the list. Null for a moment after each change, while loading
   * placeholders are shown.
   */
  protected readonly appliedFilter = toSignal(
    toObservable(this.filter).pipe(
      debounceTime(FILTER_DEBOUNCE_MS),
      switchMap((filter) =>
        concat(of(null), timer(PLACEHOLDER_DURATION_MS).pipe(map((): MembersFilter => filter))),
      ),
    ),
    { initialValue: null },
  );
  /**
   * A null filter yields an empty list instead of the previous result. After a change at 0 ms the
   * old rows stay until 300 ms, then vanish, and the new ones appear at about 350 ms.
   */
  protected readonly members = computed(() => {
    const filter = this.appliedFilter();
    return filter ? filterMembers(this.users(), filter) : [];
  });
  protected readonly rowHeights = computed(() => this.members().map(() => ROW_HEIGHT));
  /**
   * The order of the checks matters. An error counts only when there are no users to show, so a
   * failed reload keeps the existing rows, and a retry in progress shows loading instead of the
   * failure. 'unmatched' requires an applied filter, so the placeholder gap is never mistaken for
   * an empty result.
   */
  protected readonly state = computed((): 'loading' | 'failed' | 'unmatched' | 'filled' => {
    const { loading, error } = this.status();
    if (this.users().length === 0 && error && !loading) return 'failed';
    if (this.users().length === 0 || !this.appliedFilter()) return 'loading';
    return this.members().length === 0 ? 'unmatched' : 'filled';
  });

  /**
   * With `requireSync`, Angular throws unless `selection$` emits at once on subscription, so the
   * controller's subject must always hold a current value.
   */
  protected readonly selection = toSignal(this.userActionsController.selection$, {
    requireSync: true,
  });
  private readonly selectedUsers = toSignal(this.userActionsController.usersSelected$, {
    initialValue: [],
  });
  private readonly batchLimit = toSignal(inject(ConfigStateQuery).$usersBatchLimit);
  /**
   * An unknown limit counts as infinite, so it is never reached. With a limit of 50, the 50th
   * selected user already makes this true.
   */
  protected readonly isLimitReached = computed(
    () => this.selectedUsers().length >= (this.batchLimit() ?? Infinity),
  );
  protected readonly summary = computed(() =>
    summarizeSelection(
      this.members(),
      new Set(this.selectedUsers().map(({ userGuid }) => userGuid)),
    ),
  );
  protected readonly isSelecting = computed(() =>
    this.userAccessControlService.hasAccessForMassOperations(),
  );
  protected readonly hasActions = computed(() =>
    this.userAccessControlService.hasAnyAccessForUsers(),
  );

  private readonly scrollbar = viewChild(ScrollbarComponent);

  constructor() {
    effect(() => this.visibleUsers.emit(this.members()));
    // Read before any scroll event can overwrite it. If the stored top is 720, the first scrollbar
    // starts ten rows down, and a scrollbar created later starts at 0.
    let initialTop = this.userActionsController.listTop;
    effect((onCleanup) => {
      const scrollbar = this.scrollbar();
      if (!scrollbar) return;
      scrollbar.scrollTo({ top: initialTop });
      initialTop = 0; // When the filter changes, the new list starts at the top
      const scrolling = scrollbar.scrolled.subscribe(
        ({ scrollTop }) => (this.userActionsController.listTop = scrollTop),
      );
      // Runs before the effect starts again and on destruction, so a replaced scrollbar can't
      // overwrite `listTop`.
      onCleanup(() => {
        scrolling.unsubscribe();
      });
    });
  }

  protected emitAction({ userGuid: guid, is_me: isMe }: User, action: UserAction): void {
    this.actionClicked.emit({ guid, action, isMe });
  }

  protected toggle(guid: string, isSelected: boolean): void {
    // Copied, because signals compare by identity: changing the current set and emitting it again
    // wouldn't update `selection`.
    const selection = new Set(this.selection());
    if (isSelected) selection.add(guid);
    else selection.delete(guid);
    this.userActionsController.selection$.next(selection);
  }

  protected toggleAll({ source, checked }: NoopCheckboxChange): void {
    // A click on a partly selected checkbox emits false and so clears the selection. Only a click
    // on an empty one emits true.
    this.selectAll.emit(checked && !source.indeterminate);
  }
}
