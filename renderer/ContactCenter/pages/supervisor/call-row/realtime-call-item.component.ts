/*
 * Derives everything a live call row shows from the latest event of that call, and reports clicks
 * on the supervision buttons. The functions of the row model describe the people, and the queries
 * add users, campaign and business number, so the row changes with a new event as well as with
 * newly loaded data. People are compared by content, since they are built anew each time. A click
 * goes to the parent as a request; the row itself only shows the mode that comes back through
 * `isActive` and `activeCommand`.
 */
import { NgComponentOutlet, NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  output,
  signal,
  type Signal,
  type Type,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import type {
  InteractionDataEvent,
  SessionSupervisionMode,
} from '@core/realtime/interaction-event.model';
import { formatClock } from '@core/utils/duration-format.model';
import { deepEqual } from '@core/utils/object-utils.model';
import { formatPhone } from '@core/utils/phone-utils.model';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import { isCampaignCall } from '@data/live-calls/live-call.model';
import { UserIconComponent } from '@data/people/user-icon.component';
import { UserRoleComponent } from '@data/people/user-role.component';
import type { User } from '@data/users/user.model';
import { UsersQuery } from '@data/users/users.query';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import { ClickGuardDirective } from '@ui-kit/directives/click-guard.directive';
import {
  IconEducationComponent,
  IconEyeComponent,
  IconMergeComponent,
  IconUndoComponent,
} from '@ui-kit/icons/icons.component';
import { HoverMenuComponent } from '@ui-kit/menus/hover-menu.component';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { DateTime } from 'luxon';
import { distinctUntilChanged, switchMap } from 'rxjs';
import type { DashboardMode, DashboardViewMode } from '../dashboard-mode.model';
import { IconEarComponent } from '../icons/supervisor-icons.component';
import { SupervisorClock } from '../supervisor-clock';
import { SupervisorDashboardAnalytics } from '../supervisor-dashboard-analytics';
import {
  type CallPerson,
  describeAgent,
  describeClient,
  describeConference,
  describeSupervisors,
  getHoldEvent,
  getSuperviseRules,
  type SuperviseRequest,
} from './live-call-row.model';
import { RealtimeCallItemMenuComponent } from './realtime-call-item-menu.component';
import { RealtimeCallOriginIconComponent } from './realtime-call-origin-icon.component';

const coachBusyTooltip =
  'Call coaching limited to one supervisor at a time. Please wait or coordinate with the current coach.';

/**
 * `actions` keeps this order. The label also serves as the tooltip, unless `actions` chooses
 * another text.
 */
const superviseActions: readonly {
  command: SessionSupervisionMode;
  label: string;
  icon: Type<unknown>;
}[] = [
  { command: 'Spy', label: 'Listen', icon: IconEarComponent },
  { command: 'Whisper', label: 'Coach', icon: IconEducationComponent },
  { command: 'BargeIn', label: 'Barge', icon: IconMergeComponent },
  { command: 'Intercept', label: 'Intercept', icon: IconUndoComponent },
];

/** A row for a live call, with its participants, its duration and buttons for supervising it. */
@Component({
  selector: 'app-realtime-call-item',
  imports: [
    ClickGuardDirective,
    CutTextDirective,
    HoverMenuComponent,
    IconEyeComponent,
    NgComponentOutlet,
    NgTemplateOutlet,
    PhonePipe,
    RealtimeCallItemMenuComponent,
    RealtimeCallOriginIconComponent,
    TertiaryButtonComponent,
    TooltipDirective,
    UserIconComponent,
    UserRoleComponent,
  ],
  templateUrl: './realtime-call-item.component.html',
  styleUrl: './realtime-call-item.component.scss',
  host: {
    role: 'group',
    '[attr.aria-label]': 'people()',
    '[class.active]': 'isActive()',
    '[class.collapsed]': `viewMode() === 'collapsed'`,
    '(mouseenter)': `roleViewMode.set('light')`,
    '(mouseleave)': `roleViewMode.set('default')`,
  },
})
export class RealtimeCallItemComponent {
  readonly call = input.required<InteractionDataEvent>();
  /**
   * The position in the list. After it changes, the buttons briefly ignore clicks, because the user
   * may be aiming at another row.
   */
  readonly place = input(0);
  /** Whether the user is supervising this call. */
  readonly isActive = input(false, { transform: booleanAttribute });
  /**
   * Counts only while `isActive` is true, see `isModeSelected`.
   */
  readonly activeCommand = input<SessionSupervisionMode | null>(null);
  readonly viewMode = input<DashboardViewMode>('full');
  /** The guid of the signed-in user. */
  readonly userGuid = input('');
  readonly dashboardMode = input<DashboardMode>('default');
  readonly actionClick$ = output<SuperviseRequest>();

  private readonly clock = inject(SupervisorClock);
  private readonly analytics = inject(SupervisorDashboardAnalytics);
  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly usersQuery = inject(UsersQuery);

  /**
   * Switched by the host's mouse listeners: 'light' while the pointer is over the row, 'default'
   * otherwise.
   */
  protected readonly roleViewMode = signal<'default' | 'light'>('default');
  /**
   * Can be undefined, so the signals below read its fields with `?.` and have their own fallbacks.
   */
  private readonly interaction = computed(() => this.call().interaction);

  /**
   * Converts the timestamp to the local time zone. '2026-03-02T14:05:00Z' shows as 2:05 PM for a
   * US English user in UTC.
   */
  protected readonly callInitialTime = computed(() => {
    const start = this.interaction()?.timestamp;
    return start ? DateTime.fromISO(start).toLocaleString(DateTime.TIME_SIMPLE) : '--:--';
  });
  /**
   * Empty if the start is unknown, whereas `callInitialTime` shows dashes in that case.
   */
  protected readonly duration = computed(() => {
    const start = this.interaction()?.timestamp;
    return start ? formatClock(this.clock.getSecondsSince(start), { full: true }) : '';
  });

  protected readonly agent = this.selectPeople((findUser) => describeAgent(this.call(), findUser));
  /**
   * Each event yields a new object, even if the client is the same. `deepEqual` keeps the old one
   * then, so that `people` and the view aren't updated for nothing.
   */
  protected readonly client = computed(() => describeClient(this.call()), { equal: deepEqual });
  /**
   * Serves as the row's accessible name. A person without a name is represented by the formatted
   * phone number, as in 'Ada Lowe' followed by the client's number.
   */
  protected readonly people = computed(() =>
    [this.agent(), this.client()].map(({ name, phone }) => name || formatPhone(phone)).join(', '),
  );
  /**
   * Empty for a call between two people, because `describeConference` needs more than two
   * participants.
   */
  protected readonly conferenceUsers = this.selectPeople((findUser) =>
    describeConference(this.call(), findUser),
  );
  protected readonly supervisors = this.selectPeople((findUser) =>
    describeSupervisors(this.call(), findUser),
  );

  protected readonly isCampaignCall = computed(() => isCampaignCall(this.call()));
  /**
   * Only the first container is used; without one, the name is empty.
   */
  protected readonly callApplicationName = computed(
    () => this.call().applicationContainers?.[0]?.name ?? '',
  );
  protected readonly businessNumber = computed(() => this.interaction()?.businessNumber ?? '');
  protected readonly businessNumberLabel = toSignal(
    toObservable(this.businessNumber).pipe(
      switchMap((number) => this.businessNumbersQuery.selectByNumber(number)),
    ),
  );
  /**
   * Undefined for a call that isn't a campaign call, even if the event carries a campaign id.
   */
  private readonly campaignId = computed(() =>
    this.isCampaignCall() ? this.interaction()?.campaignId : undefined,
  );
  /**
   * Depends on the id alone, so further events of the same call don't select the campaign again.
   * When the id changes, `switchMap` drops the previous campaign's stream.
   */
  private readonly campaign = toSignal(
    toObservable(this.campaignId).pipe(
      distinctUntilChanged(),
      switchMap((id) => this.campaignsQuery.selectEntity(id, { preventReload: false })),
    ),
  );
  protected readonly campaignName = computed(() => this.campaign()?.name ?? '');

  protected readonly holdEvent = computed(() => getHoldEvent(this.call()));
  /**
   * On a held call all four buttons are disabled and none is pressed. If someone else is coaching,
   * only 'Whisper' is disabled, and its tooltip gives the reason.
   */
  protected readonly actions = computed(() => {
    const { isBlocked, isWhisperBusy } = getSuperviseRules(this.call(), this.userGuid());
    return superviseActions.map(({ command, label, icon }) => {
      const isSelected = this.isModeSelected(command);
      // Coaching is the only mode limited to one supervisor. A button that is already selected
      // stays enabled in spite of this.
      const isBusy = command === 'Whisper' && isWhisperBusy;
      const hint = isBusy ? coachBusyTooltip : label;
      return {
        command,
        label,
        icon,
        tooltip: command === 'Whisper' && (isBlocked || isSelected) ? '' : hint,
        isPressed: isSelected && !isBlocked && command !== 'Intercept',
        // The template gives a selected button `aria-disabled` instead of `disabled`, so that the
        // button keeps focus.
        isSelected,
        isDisabled: isBlocked || (isBusy && !isSelected),
      };
    });
  });

  /**
   * Throws before anything is sent, so a call without a `telNodeId` produces neither a request nor
   * an analytics event. The request needs this id along with the call's guid.
   */
  protected onActionClick(command: SessionSupervisionMode): void {
    const { requestGuid, interaction } = this.call();
    if (!interaction?.telNodeId) {
      throw new Error(
        `RealtimeCallItemComponent::onActionClick: no telNodeId for ${requestGuid} call guid`,
      );
    }
    this.actionClick$.emit({ command, telNodeId: interaction.telNodeId, guid: requestGuid });
    this.analytics.sendSupervisorEvent(command, this.dashboardMode());
  }

  /**
   * Builds a signal that follows both the users and the signals that `describePeople` reads, such
   * as `call`. Field initializers call this method, so `usersQuery` has to be declared above them.
   */
  private selectPeople<People extends CallPerson | CallPerson[]>(
    describePeople: (findUser: (guid: string) => User | undefined) => People,
  ): Signal<People> {
    const people = this.usersQuery.selectSignal((users) => {
      const findUser = (guid: string) => users.getExistingUser(guid);
      return describePeople(findUser);
    });
    // The second signal exists for its comparison. The inner one can return new objects after any
    // change to the users; here an equal result keeps the previous reference, so dependents don't
    // run again.
    return computed(() => people(), { equal: deepEqual });
  }

  /**
   * Checking `isActive` first keeps other rows unpressed: with 'Spy' as the active command, only
   * the row of the supervised call has 'Listen' selected.
   */
  private isModeSelected(mode: SessionSupervisionMode): boolean {
    return this.isActive() && this.activeCommand() === mode;
  }
}
