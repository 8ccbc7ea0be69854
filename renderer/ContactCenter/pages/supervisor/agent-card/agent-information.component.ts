/*
 * Turns the selected agent's guid into the lists behind the three tabs. Each new guid starts a
 * refresh of the data, while signals read the lists from the queries. The phone numbers take a
 * longer path: a permission is worked out first, and both the number list and the reload of the
 * agent's access settings start from that shared result. A failed number list becomes a value
 * instead of an error, so the streams keep running and the user can retry.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { filterDefined, filterTruthy } from '@core/utils/stream-operators.model';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import type { BusinessNumber } from '@data/business-numbers/business-number.model';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { BusinessNumbersService } from '@data/business-numbers/business-numbers.service';
import { activeCampaignStates } from '@data/campaigns/campaign-rules.model';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import { CampaignsService } from '@data/campaigns/campaigns.service';
import { UserDetailsQuery } from '@data/user-details/user-details.query';
import { UserDetailsService } from '@data/user-details/user-details.service';
import { UsersGroupsQuery } from '@data/users-groups/users-groups.query';
import { UsersGroupsStateService } from '@data/users-groups/users-groups-state.service';
import { UsersQuery } from '@data/users/users.query';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import {
  IconKeyboardComponent,
  IconSpeakerComponent,
  IconTeamComponent,
} from '@ui-kit/icons/icons.component';
import { ScrollableContainerComponent } from '@ui-kit/scroll/scrollable-container.component';
import {
  catchError,
  distinctUntilChanged,
  filter,
  map,
  type Observable,
  of,
  shareReplay,
  startWith,
  Subject,
  switchMap,
  take,
} from 'rxjs';
import { AgentInformationItemComponent } from './agent-information-item.component';
import {
  type AgentInformationTab,
  AgentInformationTabsComponent,
} from './agent-information-tabs.component';

/** Lists an agent's campaigns, workgroups and phone numbers. */
@Component({
  selector: 'app-agent-information',
  imports: [
    AgentInformationItemComponent,
    AgentInformationTabsComponent,
    IconKeyboardComponent,
    IconSpeakerComponent,
    IconTeamComponent,
    LoadFailureComponent,
    ScrollableContainerComponent,
  ],
  templateUrl: './agent-information.component.html',
  styleUrl: './agent-information.component.scss',
})
export class AgentInformationComponent {
  /**
   * The empty default doesn't pass `filterTruthy`, so nothing is selected or refreshed before a
   * real guid arrives.
   */
  readonly userGuid = input('');

  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly businessNumbersService = inject(BusinessNumbersService);
  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly campaignsService = inject(CampaignsService);
  private readonly userAccessControlService = inject(UserAccessControlService);
  private readonly userDetailsQuery = inject(UserDetailsQuery);
  private readonly userDetailsService = inject(UserDetailsService);
  private readonly usersGroupsQuery = inject(UsersGroupsQuery);
  private readonly usersGroupsStateService = inject(UsersGroupsStateService);
  private readonly usersQuery = inject(UsersQuery);
  /**
   * Evaluated once, on creation. `selectNumbersPermission` combines this value with the actions
   * allowed for the agent.
   */
  private readonly mayInviteUsers = this.userAccessControlService.mayInviteUsers();

  protected readonly activeTab = signal<AgentInformationTab>('campaigns');
  private readonly userGuid$ = toObservable(this.userGuid).pipe(filterTruthy());

  /** Whether the supervisor may see the agent's phone numbers. Null until this is known. */
  private readonly numbersPermission$ = this.userGuid$.pipe(
    switchMap((guid) =>
      this.selectNumbersPermission(guid).pipe(
        map((mayViewNumbers) => ({ guid, mayViewNumbers })),
        startWith(null),
      ),
    ),
    shareReplay({ bufferSize: 1, refCount: true }),
  );
  /**
   * Undefined until the permission is known, and again after each change of agent, because the
   * shared stream then starts with null.
   */
  protected readonly mayViewNumbers = toSignal(
    this.numbersPermission$.pipe(map((permission) => permission?.mayViewNumbers)),
  );
  protected readonly campaigns = toSignal(
    this.userGuid$.pipe(
      switchMap((guid) =>
        this.campaignsQuery.selectAll({
          // Both conditions must hold: a campaign that lists the agent is left out if its state
          // isn't among the active ones.
          filterBy: ({ agents, state }) =>
            activeCampaignStates.includes(state) && agents.includes(guid),
        }),
      ),
    ),
  );
  protected readonly groups = toSignal(
    this.userGuid$.pipe(switchMap((guid) => this.usersGroupsQuery.selectByUser(guid))),
  );
  /**
   * Has an effect only after a failure, because `selectNumbers` subscribes to it just then.
   * Earlier emissions are lost.
   */
  protected readonly retry = new Subject<void>();
  /**
   * The guid and the permission arrive in one object, so one agent's guid is never combined with
   * another agent's permission. The null in between clears the previous agent's numbers.
   */
  protected readonly numbers = toSignal(
    this.numbersPermission$.pipe(
      switchMap((permission) =>
        permission ? this.selectNumbers(permission.guid, permission.mayViewNumbers) : of(undefined),
      ),
    ),
  );
  /**
   * Null until all three lists have a value. An empty list counts as 0, while 'loading' and
   * 'failed' give no count: two campaigns, no groups and 'failed' become 2, 0 and undefined.
   */
  protected readonly counts = computed(() => {
    const [campaigns, groups, numbers] = [this.campaigns(), this.groups(), this.numbers()];
    if (!campaigns || !groups || !numbers) return null;
    return {
      campaigns: campaigns.length,
      groups: groups.length,
      numbers: typeof numbers === 'string' ? undefined : numbers.length,
    };
  });

  /**
   * `takeUntilDestroyed()` without an argument needs an injection context, so these subscriptions
   * have to be set up during construction.
   */
  constructor() {
    this.userGuid$.pipe(takeUntilDestroyed()).subscribe((guid) => this.refresh(guid));
    // `distinctUntilChanged` has to see the nulls, so it comes before `filterDefined`. Repeated
    // permissions for one agent load the associations once, but guid, null, guid loads them twice,
    // for example when the permission is lost and granted again.
    this.numbersPermission$
      .pipe(
        map((permission) => (permission?.mayViewNumbers ? permission.guid : null)),
        distinctUntilChanged(),
        filterDefined(),
        // The agent's access settings determine their phone numbers. Refresh only settings that are
        // already loaded, because `selectNumbers` loads missing settings.
        filter((guid) => !!this.userDetailsQuery.getEntity(guid)?.access_settings),
        takeUntilDestroyed(),
      )
      .subscribe((guid) => {
        // The service has already shown the error.
        this.userDetailsService.loadAssociations([guid]).catch(() => undefined);
      });
  }

  /**
   * Starts the three refreshes without waiting for them. The lists reach the view through the
   * query signals, not through these calls.
   */
  private refresh(guid: string): void {
    void this.campaignsService.refreshByUser(guid);
    void this.usersGroupsStateService.refresh();
    void this.businessNumbersService.reload();
  }

  /**
   * Emits "failed" instead of an error, because an error would end the stream. The card would then
   * show no numbers for the agents whom the supervisor selects next. The service has already shown
   * the error.
   */
  private selectNumbers(
    userGuid: string,
    mayViewNumbers: boolean,
  ): Observable<readonly BusinessNumber[] | 'failed' | 'loading'> {
    // Calls the whole method again, so the new attempt has its own error handling and can fail and
    // be retried any number of times.
    const selectNumbersAgain = () =>
      this.selectNumbers(userGuid, mayViewNumbers).pipe(startWith('loading' as const));
    // `take(1)` stops listening after the first click, so more clicks while the numbers are
    // loading don't restart the request. The values run 'failed', then 'loading' after the click,
    // then the list or 'failed' again.
    const numbersAfterRetryClick$ = this.retry.pipe(take(1), switchMap(selectNumbersAgain));
    return this.businessNumbersQuery
      .selectByUser(userGuid, mayViewNumbers)
      .pipe(catchError(() => numbersAfterRetryClick$.pipe(startWith('failed' as const))));
  }

  /**
   * Emits nothing while the user isn't found, which keeps the permission at null and the numbers
   * unrequested. The result is worked out again when the user or the allowed actions change, and
   * is true only if the supervisor may invite users and may edit this agent.
   */
  private selectNumbersPermission(guid: string) {
    return this.usersQuery.selectExistingUserByGuid(guid).pipe(
      filter((user) => user !== undefined),
      switchMap((user) => this.userAccessControlService.getActionsMapForUser(user)),
      map((actions) => this.mayInviteUsers && actions.has('edit')),
    );
  }
}
