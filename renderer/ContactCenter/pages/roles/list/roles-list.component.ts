/*
 * Lists the roles with their member counts, marks the active one and scrolls it into view. Roles,
 * loading state and active id come from RolesQuery, the counts from UsersQuery, and all of them
 * reach the template as signals. A click only emits the id; the highlight moves when the active id
 * in the query changes. While a new role is being created, a synthetic item stands above the
 * others.
 */
import { afterRenderEffect, Component, computed, ElementRef, inject, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RoleListItemComponent } from '@data/roles/role-list-item.component';
import {
  getSyntheticListItem,
  type RoleListItem,
  toListItem,
} from '@data/roles/role-list-item.model';
import { RolesQuery } from '@data/roles/roles.query';
import { UsersQuery } from '@data/users/users.query';
import { ScrollbarComponent } from '@ui-kit/scroll/scrollbar.component';
import { map } from 'rxjs';
import { RolesViewStateQuery } from '../state/roles-view-state.query';

@Component({
  selector: 'app-roles-list',
  imports: [RoleListItemComponent, ScrollbarComponent],
  template: `
    <app-scrollbar>
      <div class="list">
        @if (isLoading()) {
          @for (item of [1, 2, 3, 4]; track item) {
            <div class="placeholder skeleton-animation__light"></div>
          }
        } @else {
          @if (isNew()) {
            <app-role-list-item selected [role]="newItem" />
          }
          @for (item of items(); track item.id) {
            @if (item.id === firstCustomId()) {
              <hr />
            }
            <button
              type="button"
              [attr.aria-current]="item.id === activeId() ? 'true' : null"
              (click)="roleSelected.emit(item.id)"
            >
              <app-role-list-item
                [role]="item"
                [selected]="item.id === activeId()"
                [count]="counts()?.get(item.id) ?? null"
              />
            </button>
          }
        }
      </div>
    </app-scrollbar>
  `,
  styleUrl: './roles-list.component.scss',
})
export class RolesListComponent {
  readonly roleSelected = output<string>();

  private readonly rolesQuery = inject(RolesQuery);
  private readonly uiAction = toSignal(inject(RolesViewStateQuery).uiAction$);

  protected readonly isLoading = this.rolesQuery.selectSignal((roles) => roles.getValue().loading);
  protected readonly activeId = this.rolesQuery.selectSignal((roles) => roles.getActiveId());
  protected readonly isNew = computed(() => this.uiAction() === 'new');
  protected readonly newItem = getSyntheticListItem();
  protected readonly items = toSignal<RoleListItem[]>(
    this.rolesQuery.all$.pipe(map((roles) => roles.map(toListItem))),
  );
  /** The first custom role in the list. A line separates it from the default roles. */
  protected readonly firstCustomId = computed(
    () => this.items()?.find(({ isDefault }) => !isDefault)?.id,
  );
  private readonly usersQuery = inject(UsersQuery);
  private readonly areUsersLoaded = this.usersQuery.selectSignal((users) => users.getHasCache());
  private readonly countsByRole = toSignal(this.usersQuery.selectCountByRole());
  /** Null until the users have been loaded. */
  protected readonly counts = computed(() => {
    // Counts and cache status are checked together, so that a count made before the users are
    // loaded isn't shown as a real zero.
    const counts = this.countsByRole();
    if (!counts || !this.areUsersLoaded()) return null;
    // A role missing from the counts has no members and gets 0. With roles a and b and counts { a:
    // 3 }, the map is a → 3, b → 0.
    return new Map(this.items()?.map(({ id }) => [id, counts[id] ?? 0]));
  });

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Runs after rendering, when the button of the active role carries aria-current. It depends on
    // the active id and the loading state alone, so a change of counts doesn't pull the list back
    // after the user has scrolled. During loading there are only placeholders to find. "nearest"
    // leaves the list still if the role is already visible.
    afterRenderEffect({
      read: () => {
        if (!this.activeId() || this.isLoading()) return;
        element.querySelector('[aria-current]')?.scrollIntoView({ block: 'nearest' });
      },
    });
  }
}
