import { Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { filterTruthy } from '@core/utils/stream-operators.model';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { BusinessNumbersService } from '@data/business-numbers/business-numbers.service';
import { activeCampaignStates } from '@data/campaigns/campaign-rules.model';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import { CampaignsService } from '@data/campaigns/campaigns.service';
import { UserDetailsService } from '@data/user-details/user-details.service';
import { UsersGroupsQuery } from '@data/users-groups/users-groups.query';
import { UsersGroupsStateService } from '@data/users-groups/users-groups-state.service';
import { UsersQuery } from '@data/users/users.query';
import {
  IconKeyboardComponent,
  IconSpeakerComponent,
  IconTeamComponent,
} from '@ui-kit/icons/icons.component';
import { ScrollableContainerComponent } from '@ui-kit/scroll/scrollable-container.component';
import { combineLatest, filter, map, startWith, switchMap } from 'rxjs';
import { AgentInformationItemComponent } from './agent-information-item.component';
import {
  type AgentInformationTab,
  AgentInformationTabsComponent,
} from './agent-information-tabs.component';

/** What the agent works on: campaigns, workgroups and numbers. */
@Component({
  selector: 'app-agent-information',
  imports: [
    AgentInformationItemComponent,
    AgentInformationTabsComponent,
    IconKeyboardComponent,
    IconSpeakerComponent,
    IconTeamComponent,
    ScrollableContainerComponent,
  ],
  templateUrl: './agent-information.component.html',
  styleUrl: './agent-information.component.scss',
})
export class AgentInformationComponent {
  readonly userGuid = input('');

  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly businessNumbersService = inject(BusinessNumbersService);
  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly campaignsService = inject(CampaignsService);
  private readonly userAccessControlService = inject(UserAccessControlService);
  private readonly userDetailsService = inject(UserDetailsService);
  private readonly usersGroupsQuery = inject(UsersGroupsQuery);
  private readonly usersGroupsStateService = inject(UsersGroupsStateService);
  private readonly usersQuery = inject(UsersQuery);
  private readonly mayInviteUsers = this.userAccessControlService.mayInviteUsers();

  protected readonly activeTab = signal<AgentInformationTab>('campaigns');
  private readonly userGuid$ = toObservable(this.userGuid).pipe(filterTruthy());

  /** Undefined until it is known whether the supervisor may see the agent's numbers. */
  protected readonly hasAccessSettings = toSignal(
    this.userGuid$.pipe(
      switchMap((guid) => this.selectAccessSettingsPermission(guid).pipe(startWith(undefined))),
    ),
  );
  protected readonly campaigns = toSignal(
    this.userGuid$.pipe(
      switchMap((guid) =>
        this.campaignsQuery.selectAll({
          filterBy: ({ agents, state }) =>
            activeCampaignStates.includes(state) && agents.includes(guid),
        }),
      ),
    ),
  );
  protected readonly groups = toSignal(
    this.userGuid$.pipe(switchMap((guid) => this.usersGroupsQuery.selectByUser(guid))),
  );
  protected readonly numbers = toSignal(
    combineLatest([
      this.userGuid$,
      toObservable(this.hasAccessSettings).pipe(filter((may) => may !== undefined)),
    ]).pipe(switchMap(([guid, may]) => this.businessNumbersQuery.selectByUser(guid, may))),
  );
  protected readonly counts = computed(() => {
    const [campaigns, groups, numbers] = [this.campaigns(), this.groups(), this.numbers()];
    if (!campaigns || !groups || !numbers || this.hasAccessSettings() === undefined) return null;
    return { campaigns: campaigns.length, groups: groups.length, numbers: numbers.length };
  });

  constructor() {
    effect(() => {
      const guid = this.userGuid();
      if (guid) untracked(() => this.refresh(guid));
    });
    effect(() => {
      const guid = this.userGuid();
      if (guid && this.hasAccessSettings()) {
        untracked(() => this.userDetailsService.loadAssociations([guid])).catch((error: unknown) =>
          console.error('[AgentInformationComponent.loadAssociations]:', error),
        );
      }
    });
  }

  private refresh(guid: string): void {
    void this.campaignsService.refreshByUser(guid);
    void this.usersGroupsStateService.refresh();
    void this.businessNumbersService.reload();
  }

  private selectAccessSettingsPermission(guid: string) {
    return this.usersQuery.selectExistingUserByGuid(guid).pipe(
      filter((user) => user !== undefined),
      switchMap((user) => this.userAccessControlService.getActionsMapForUser(user)),
      map((actions) => this.mayInviteUsers && actions.has('edit')),
    );
  }
}
