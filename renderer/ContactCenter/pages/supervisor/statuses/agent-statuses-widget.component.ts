/*
 * Lays out the filtered agents in rows of tiles and counts them by status. The data goes through a
 * chain of computed signals: all users are sorted, reduced to the given guids and cut into rows.
 * The counters use the same reduced list, so they agree with the board. The number of tiles per
 * row depends on the view mode and the window width, and the host also passes it to the styles as
 * `--tiles-per-row`, so that the rows and the stylesheet share one number.
 */
import { SlicePipe } from '@angular/common';
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { WINDOW } from '@core/platform/window';
import { ActiveStatusesQuery } from '@data/statuses/active-statuses.query';
import { MainStatusesQuery } from '@data/statuses/main-statuses.query';
import { UsersQuery } from '@data/users/users.query';
import { ArrowKeysDirective } from '@ui-kit/directives/arrow-keys.directive';
import { EmptyResultsComponent } from '@ui-kit/empty-results/empty-results.component';
import { RowWindowDirective } from '@ui-kit/scroll/row-window.directive';
import { ScrollableContainerComponent } from '@ui-kit/scroll/scrollable-container.component';
import { fromEvent, map, startWith } from 'rxjs';
import type { DashboardViewMode } from '../dashboard-mode.model';
import { AgentStatusesItemComponent } from './agent-statuses-item.component';
import { countByStatus, sortAgents, toRows } from './agents-board.model';
import { StatusItemComponent } from './status-item.component';

/** The height of a row of tiles in px, including the gap below it. */
const rowHeight = 72;

/** The board of agents, with a counter for each status. */
@Component({
  selector: 'app-agent-statuses-widget',
  imports: [
    AgentStatusesItemComponent,
    ArrowKeysDirective,
    EmptyResultsComponent,
    RowWindowDirective,
    ScrollableContainerComponent,
    SlicePipe,
    StatusItemComponent,
  ],
  templateUrl: './agent-statuses-widget.component.html',
  styleUrl: './agent-statuses-widget.component.scss',
  host: {
    '[class.collapsed]': `viewMode() === 'collapsed'`,
    '[style.--tiles-per-row]': 'perRow()',
  },
})
export class AgentStatusesWidgetComponent {
  readonly viewMode = input<DashboardViewMode>('full');
  /** The guid of the selected agent. */
  readonly selectedUser = input<string | null>(null);
  readonly loading = input(false, { transform: booleanAttribute });
  /**
   * Null shows no agents, not all of them, because it becomes an empty set in `agents`.
   */
  readonly usersFilteredGuids = input<readonly string[] | null>(null);
  readonly selectedUserChanged = output<string>();

  private readonly window = inject(WINDOW);
  private readonly users = toSignal(inject(UsersQuery).selectAllExistingUsers(), {
    initialValue: [],
  });
  /**
   * Kept apart from the filter, so that a new filter doesn't sort all the users again. Filtering
   * preserves this order.
   */
  private readonly sortedUsers = computed(() => sortAgents(this.users()));
  protected readonly agents = computed(() => {
    const guids = new Set(this.usersFilteredGuids());
    return this.sortedUsers().filter(({ userGuid }) => guids.has(userGuid));
  });

  private readonly wideWindow = this.window.matchMedia('(min-width: 1600px)');
  /**
   * The media query reports only changes, so `startWith` triggers a first reading of `matches`.
   * Without it, `requireSync` would throw, because there would be no value at once.
   */
  private readonly isWide = toSignal(
    fromEvent(this.wideWindow, 'change').pipe(
      startWith(null),
      map(() => this.wideWindow.matches),
    ),
    { requireSync: true },
  );
  /**
   * The collapsed mode takes precedence over the width. For example, 11 agents in a wide window
   * make rows of 5, 5 and 1 in the full mode, but six rows in the collapsed mode.
   */
  protected readonly perRow = computed(() => {
    if (this.viewMode() === 'collapsed') return 2;
    return this.isWide() ? 5 : 4;
  });
  protected readonly rows = computed(() => toRows(this.agents(), this.perRow()));
  /**
   * One equal height per row, so three rows give [72, 72, 72].
   */
  protected readonly rowHeights = computed(() => this.rows().map(() => rowHeight));

  protected readonly statuses = toSignal(inject(MainStatusesQuery).selectStatuses(), {
    initialValue: [],
  });
  /**
   * Agents without a known status are left out, so the sum of the counters may be smaller than the
   * number of tiles.
   */
  protected readonly counts = inject(ActiveStatusesQuery).selectSignal((statuses) =>
    countByStatus(this.agents(), (guid) => statuses.getEntity(guid)?.id),
  );
}
