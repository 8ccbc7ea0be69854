import { BreakpointObserver } from '@angular/cdk/layout';
import { NgComponentOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { userActionToEvent } from '@core/analytics/analytics-names.model';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { ActionMenuItemComponent } from '@ui-kit/menus/action-menu-item.component';
import { DropdownActionsMenuComponent } from '@ui-kit/menus/dropdown-actions-menu.component';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { map, switchMap } from 'rxjs';
import { UserAccessControlService } from '../access/user-access-control.service';
import type { UserAction, UserActionEvent, UserActions } from '../users/user-actions.model';
import { getFullUserName } from '../users/user-rules.model';
import type { User } from '../users/user.model';
import { listAccountItems, listButtons, listMenuItems } from './user-card.model';
import { userActionIcons } from './user-action-icons';
import { UserIconComponent } from './user-icon.component';
import { UserRoleContainerComponent } from './user-role-container.component';

const noActions: UserActions = new Map();

/**
 * Shows a user and what the signed-in user may do with them. The parent component performs the
 * actions.
 */
@Component({
  selector: 'app-user-card',
  imports: [
    ActionMenuItemComponent,
    CutTextDirective,
    DropdownActionsMenuComponent,
    NgComponentOutlet,
    TooltipDirective,
    UserIconComponent,
    UserRoleContainerComponent,
  ],
  templateUrl: './user-card.component.html',
  styleUrl: './user-card.component.scss',
})
export class UserCardComponent {
  readonly menuType = input<'dropdown' | 'buttons'>('dropdown');
  readonly user = input<User | null>();
  readonly showMenu = input(false, { transform: booleanAttribute });
  readonly userAction = output<UserActionEvent>();

  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly userAccessControlService = inject(UserAccessControlService);

  protected readonly icons = userActionIcons;
  protected readonly name = computed(() => getFullUserName(this.user()) || 'No employee');

  /** The actions that are allowed for the user on the card. `guid` identifies that user. */
  private readonly loadedActions = toSignal(
    toObservable(computed(() => (this.showMenu() ? this.user() : null))).pipe(
      switchMap(async (user) => ({
        guid: user?.userGuid,
        actions: user ? await this.loadActions(user) : noActions,
      })),
    ),
  );
  private readonly actions = computed(() => {
    const loadedActions = this.loadedActions();
    const areForShownUser = loadedActions?.guid === this.user()?.userGuid;
    return loadedActions && areForShownUser && this.showMenu() ? loadedActions.actions : noActions;
  });

  /** In a narrow window, a menu replaces the buttons. */
  private readonly hasSpaceForButtons = toSignal(
    inject(BreakpointObserver)
      .observe('(min-width: 1601px)')
      .pipe(map(({ matches }) => matches)),
  );
  protected readonly buttons = computed(() => {
    const hasButtons = this.menuType() === 'buttons' && this.hasSpaceForButtons();
    if (!hasButtons || this.actions().size === 0) return [];
    return listButtons(this.actions(), !!this.user()?.is_me);
  });
  protected readonly menuItems = computed(() => {
    if (this.menuType() === 'dropdown') return listMenuItems(this.actions());
    return this.hasSpaceForButtons() ? [] : listAccountItems(this.actions());
  });

  protected emitAction(action: UserAction): void {
    const user = this.user();
    if (!user) return;
    this.userAction.emit({ guid: user.userGuid, action, isMe: user.is_me });
    const analyticsEvent = userActionToEvent(action, 'Card');
    if (analyticsEvent) {
      this.analyticsService.sendEvent(analyticsEvent, this.analyticsScreen.value);
    }
  }

  private async loadActions(user: User): Promise<UserActions> {
    try {
      return await this.userAccessControlService.getActionsMapForUser(user);
    } catch {
      return noActions; // The card is then shown without actions
    }
  }
}
