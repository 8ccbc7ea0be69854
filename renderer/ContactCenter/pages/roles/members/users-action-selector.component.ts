/*
 * Shows the members of the target role and filters them by name. Role and search text pass through
 * one debounced `filter`, from which the member list, the highlighted text and the placeholders
 * are derived. `state` combines these with the loading status of users and roles to pick what is
 * displayed. Clicks in the rows leave through `actionSelected`.
 */
import { SlicePipe } from '@angular/common';
import { Component, computed, inject, input, output, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormsModule } from '@angular/forms';
import { RolesQuery } from '@data/roles/roles.query';
import { matchesUserName } from '@data/users/user-rules.model';
import { UsersQuery } from '@data/users/users.query';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import { NotFoundResultComponent } from '@ui-kit/empty-results/not-found-result.component';
import { IconPlusComponent } from '@ui-kit/icons/icons.component';
import { RowWindowDirective } from '@ui-kit/scroll/row-window.directive';
import { ScrollbarComponent } from '@ui-kit/scroll/scrollbar.component';
import { SearchInputComponent } from '@ui-kit/search/search-input.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { combineLatest, concat, debounceTime, map, of, switchMap, timer } from 'rxjs';
import { injectMayAddMembers } from './may-add-members';
import { type UserListAction, UserViewComponent } from './user-view.component';

/**
 * A new search text at 0 ms reaches the filter at 300 ms, shows placeholders until 400 ms and then
 * the matches. Typing again within the first 300 ms restarts the wait.
 */
const DEBOUNCE_MS = 300;
/** How long the list shows loading placeholders after the filter has changed. */
const PLACEHOLDERS_MS = 100;
/**
 * Must equal the height in the styles of UserViewComponent, because `rowHeights` reports it for
 * each row without measuring.
 */
const ROW_HEIGHT = 64;

/** Lists the members of a role. The user can search them, change their roles and add members. */
@Component({
  selector: 'app-users-action-selector',
  imports: [
    FormsModule,
    IconPlusComponent,
    LoadFailureComponent,
    NotFoundResultComponent,
    RowWindowDirective,
    ScrollbarComponent,
    SearchInputComponent,
    SlicePipe,
    TooltipDirective,
    UserViewComponent,
  ],
  templateUrl: './users-action-selector.component.html',
  styleUrl: './users-action-selector.component.scss',
})
export class UsersActionSelectorComponent {
  readonly action = input('');
  readonly targetRole = input<string | null>();
  readonly actionSelected = output<UserListAction>();

  private readonly rolesQuery = inject(RolesQuery);
  protected readonly usersQuery = inject(UsersQuery);

  protected readonly search = signal('');
  /** The debounced role and search text. Null until the first debounce has ended. */
  private readonly filter = toSignal(
    combineLatest([toObservable(this.targetRole), toObservable(this.search)]).pipe(
      debounceTime(DEBOUNCE_MS),
      switchMap(([role, text]) =>
        concat(
          of({ role, text, hasPlaceholders: true }),
          timer(PLACEHOLDERS_MS).pipe(map(() => ({ role, text, hasPlaceholders: false }))),
        ),
      ),
    ),
    { initialValue: null },
  );
  protected readonly highlight = computed(() => this.filter()?.text.trim() ?? '');

  /**
   * Depends on the role alone. The computed signal yields the same role while the user types, so a
   * new search text doesn't subscribe to the users again.
   */
  private readonly members = toSignal(
    toObservable(computed(() => this.filter()?.role)).pipe(
      switchMap((role) =>
        this.usersQuery.selectAll({
          // Without a role, the list holds the users of all roles, still leaving out deleted and
          // legacy ones.
          filterBy: (user) => !user.is_deleted && !user.is_legacy && (!role || user.role === role),
        }),
      ),
    ),
    { initialValue: [] },
  );
  protected readonly users = computed(() => {
    const text = this.highlight();
    return text ? this.members().filter((user) => matchesUserName(user, text)) : this.members();
  });
  protected readonly rowHeights = computed(() => this.users().map(() => ROW_HEIGHT));

  private readonly isLoading = computed(
    () => this.usersStatus().loading || this.rolesStatus().loading,
  );
  private readonly usersStatus = this.usersQuery.selectSignal((users) => users.getValue());
  private readonly rolesStatus = this.rolesQuery.selectSignal((roles) => roles.getValue());
  protected readonly state = computed((): 'loading' | 'failed' | 'unmatched' | 'filled' => {
    const filter = this.filter();
    if (this.isLoading() || !filter || filter.hasPlaceholders) return 'loading';
    // Until the debounce has ended, the list still contains the members of the previous role.
    if (filter.role !== this.targetRole()) return 'loading';
    // Loading has ended at this point, so a missing cache means that the users couldn't be loaded.
    if (!this.usersQuery.getHasCache()) return 'failed';
    // "unmatched" needs a search text. A role that simply has no members counts as "filled" with
    // an empty list.
    return this.highlight() && this.users().length === 0 ? 'unmatched' : 'filled';
  });

  protected readonly mayChange = this.rolesQuery.selectSignal(
    (roles) => !!roles.getEntity(this.targetRole() ?? '')?.isCovered,
  );
  protected readonly mayAdd = injectMayAddMembers(this.targetRole);
}
