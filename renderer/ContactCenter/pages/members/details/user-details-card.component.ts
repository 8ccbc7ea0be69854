/*
 * Shows the active member's contact data and the business numbers they may use for calls and
 * messages. The active user in the store determines the GUID and the role, and the role's rights
 * decide whether details are loaded and shown at all. Loaded access settings are matched with the
 * business numbers, and `state` reduces rights, loading and failure to the one view that the
 * template shows. Loading is started by an effect and by the reload trigger, and its result comes
 * back through the details store rather than as a return value.
 */
import { SlicePipe } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  effect,
  inject,
  input,
  signal,
  untracked,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ReloadTriggerService } from '@core/realtime/reload-trigger.service';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { toMailLink } from '@core/utils/text-utils.model';
import { RoleRightsService } from '@data/access/role-rights.service';
import { toAccessSettingsUpdate } from '@data/business-numbers/access-editor/number-access.model';
import { BusinessNumberItemComponent } from '@data/business-numbers/business-number-item.component';
import type { BusinessNumber } from '@data/business-numbers/business-number.model';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { UserCardComponent } from '@data/people/user-card.component';
import { UserTexts } from '@data/user-details/user-details.model';
import { UserDetailsQuery } from '@data/user-details/user-details.query';
import { UserDetailsService } from '@data/user-details/user-details.service';
import type { UserActionEvent } from '@data/users/user-actions.model';
import { UserRole } from '@data/users/user.model';
import { UsersQuery } from '@data/users/users.query';
import { ChevronComponent } from '@ui-kit/buttons/chevron.component';
import { RowWindowDirective } from '@ui-kit/scroll/row-window.directive';
import { ScrollbarComponent } from '@ui-kit/scroll/scrollbar.component';
import { VScrollDirective } from '@ui-kit/scroll/scroll-edges.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { UserActionsController } from '../actions/user-actions.controller';

const columns = [
  {
    kind: 'calls',
    title: 'Outgoing calls',
    tooltip: 'Access to outgoing calls for the following business numbers',
  },
  {
    kind: 'messages',
    title: 'Messages',
    tooltip: 'Access to Messages for the following numbers',
  },
] as const;

/** Returns the height of a business number's row in px, including the gap below the row. */
const getRowHeight = ({ label }: BusinessNumber): number => (label ? 52 : 32);

/** Shows the details of the member that the user opened in the list. */
@Component({
  selector: 'app-user-details-card-component',
  imports: [
    BusinessNumberItemComponent,
    ChevronComponent,
    PhonePipe,
    RowWindowDirective,
    ScrollbarComponent,
    SlicePipe,
    TooltipDirective,
    UserCardComponent,
    VScrollDirective,
  ],
  templateUrl: './user-details-card.component.html',
  styleUrl: './user-details-card.component.scss',
})
export class UserDetailsCardComponent {
  /**
   * Shown by default. Because of the transform, a bare `showCancel` attribute also counts as true.
   */
  readonly showCancel = input(true, { transform: booleanAttribute });

  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly roleRightsService = inject(RoleRightsService);
  private readonly userActionsController = inject(UserActionsController);
  private readonly userDetailsQuery = inject(UserDetailsQuery);
  private readonly userDetailsService = inject(UserDetailsService);
  private readonly usersQuery = inject(UsersQuery);

  protected readonly columns = columns;
  protected readonly adminNotice = UserTexts.ADMIN_PERMISSIONS_NOTICE;
  protected readonly toMailLink = toMailLink;
  protected readonly user = this.usersQuery.selectSignal((users) => users.getActive());
  /**
   * Empty while no member is open, which `loadOpenMember` takes as nothing to load.
   */
  private readonly guid = computed(() => this.user()?.userGuid ?? '');
  private readonly role = computed(() => this.user()?.role ?? '');
  protected readonly isInProgress = this.usersQuery.selectSignal(
    (users) => !!users.getValue().inProgress[this.guid()],
  );
  private readonly mayViewDetails = computed(
    () => this.roleRightsService.getRights(this.role()).mayViewDetails,
  );
  /**
   * Undefined both when the role's details may not be viewed and when they aren't loaded yet.
   * `state` checks the right first to tell the two cases apart.
   */
  protected readonly access = this.userDetailsQuery.selectSignal((details) =>
    this.mayViewDetails() ? details.getEntity(this.guid())?.access_settings : undefined,
  );
  protected readonly isAdmin = computed(() => this.role() === UserRole.TenantAdmin);

  /**
   * Undefined until the query first emits, which `selectTargetNumbers` turns into null, meaning
   * "still loading".
   */
  private readonly activeNumbers = toSignal(
    this.businessNumbersQuery.withLoading.selectBusinessNumbers(),
  );
  private readonly activeAndDeletedNumbers = toSignal(this.businessNumbersQuery.all$);
  /**
   * The GUID of the member whose details failed to load, or an empty string. Storing the GUID
   * instead of a flag keeps a late failure for a previously opened member from hiding the details
   * of the current one.
   */
  protected readonly failedGuid = signal('');
  /**
   * The order of the checks matters. Admins get their notice without waiting for access settings.
   * A failed load hides the section only if no settings are stored, so a failed reload leaves the
   * known numbers visible. If either list is null, the state is "loading"; two empty lists give
   * "none", and a single number in either list is enough for "filled".
   */
  protected readonly state = computed((): 'hidden' | 'loading' | 'admin' | 'filled' | 'none' => {
    if (!this.mayViewDetails()) return 'hidden';
    if (this.isAdmin()) return 'admin';
    if (!this.access()) return this.failedGuid() === this.guid() ? 'hidden' : 'loading';
    const { calls, messages } = this.numbers();
    if (!calls || !messages) return 'loading';
    return calls.length + messages.length > 0 ? 'filled' : 'none';
  });
  /**
   * Both lists are null until the access settings arrive. The `all` flag applies to calls and
   * messages alike.
   */
  protected readonly numbers = computed(() => {
    const access = this.access();
    if (!access) return { calls: null, messages: null };
    const { all, calls, messages } = toAccessSettingsUpdate(access);
    return {
      calls: this.selectTargetNumbers(all, calls),
      messages: this.selectTargetNumbers(all, messages),
    };
  });

  /**
   * The heights have the same order as the numbers. For example, a number with a label followed by
   * one without gives [52, 32]. Lists that are still loading give an empty array.
   */
  protected readonly rowHeights = computed(() => {
    const { calls, messages } = this.numbers();
    return { calls: calls?.map(getRowHeight) ?? [], messages: messages?.map(getRowHeight) ?? [] };
  });

  constructor() {
    // Loads the details when the user opens a member. Reloads them when the member's role changes,
    // because the cached details may be outdated.
    effect(() => {
      // This read looks redundant but makes the effect depend on the role itself. `loadOpenMember`
      // depends on the role only through `mayViewDetails`, which doesn't notify when two roles
      // have the same right, so such a role change wouldn't reload the details.
      this.role();
      this.loadOpenMember();
    });
    inject(ReloadTriggerService)
      .on('break')
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.loadOpenMember());
  }

  protected cancel(): void {
    void this.userActionsController.cancelPreview();
  }

  protected handleAction(event: UserActionEvent): void {
    void this.userActionsController.handleAction(event);
  }

  /**
   * Returns the member's business numbers, or null while they are loading. `assignedNumbers` can
   * include deleted numbers.
   */
  private selectTargetNumbers(hasAllNumbers: boolean, assignedNumbers: readonly string[]) {
    // With access to all numbers, only the active ones are listed, and `assignedNumbers` is
    // ignored.
    if (hasAllNumbers) return this.activeNumbers() ?? null;
    const businessNumbers = this.activeAndDeletedNumbers();
    if (!businessNumbers) return null;
    const assignedNumberSet = new Set(assignedNumbers);
    // Keeps the order of the store, not that of the assignment. With '1', '2' and '3' in the store
    // and '2' and '9' assigned, only '2' is returned.
    return businessNumbers.filter(({ number }) => assignedNumberSet.has(number));
  }

  private loadOpenMember(): void {
    const guid = this.guid();
    // The GUID and the right are read outside `untracked`, so the effect in the constructor runs
    // again when they change. Signals that are read while the loading starts must not become
    // dependencies, or unrelated store updates could trigger another load.
    if (guid && this.mayViewDetails()) untracked(() => void this.loadDetails(guid));
  }

  private async loadDetails(guid: string): Promise<void> {
    // Clears an earlier failure, so that a retry shows "loading" instead of staying hidden.
    this.failedGuid.set('');
    try {
      await this.userDetailsService.loadDetails(guid);
    } catch {
      this.failedGuid.set(guid); // `UserDetailsService` has already shown the error
    }
  }
}
