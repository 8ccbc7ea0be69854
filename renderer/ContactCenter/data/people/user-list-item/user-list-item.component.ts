/*
 * Renders one member as a list row and reports what the user wants to do with that member. The
 * member and the rights service feed computed signals that decide whether the checkbox is shown,
 * whether it can be used and which buttons exist. Host listeners record hover and focus, and these
 * two signals control when buttons are built. A click on the row goes through `view`, which
 * ignores the interactive areas and hands the rest to `emitAction`, where the parent is told first
 * and analytics follows.
 */
import { NgComponentOutlet } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatCheckbox } from '@angular/material/checkbox';
import { userActionToEvent } from '@core/analytics/analytics-names.model';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { toMailLink } from '@core/utils/text-utils.model';
import { SearchHighlightDirective } from '@ui-kit/search/search-highlight.directive';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { RoleRightsService } from '../../access/role-rights.service';
import { getBulkOperationsLimitText } from '../../user-details/user-details.model';
import { type UserAction, userActionLabels } from '../../users/user-actions.model';
import { getFullUserName } from '../../users/user-rules.model';
import type { User } from '../../users/user.model';
import { UsersQuery } from '../../users/users.query';
import { userActionIcons } from '../user-action-icons';
import { UserIconComponent } from '../user-icon.component';
import { UserRoleContainerComponent } from '../user-role-container.component';
import { listRowButtons } from './user-list-item.model';

/** A row in the list of members. The parent component performs the chosen actions. */
@Component({
  selector: 'app-user-list-item',
  imports: [
    CutTextDirective,
    MatCheckbox,
    NgComponentOutlet,
    PhonePipe,
    SearchHighlightDirective,
    TooltipDirective,
    UserIconComponent,
    UserRoleContainerComponent,
  ],
  templateUrl: './user-list-item.component.html',
  styleUrl: './user-list-item.component.scss',
  host: {
    '[class.highlighted]': 'selected() || active()',
    '[class.without-checkbox]': '!showCheckbox()',
    '[attr.id-test]': '"user-row-" + user()?.userGuid',
    '(click)': '$event.detail < 2 && view($event.target)',
    '(pointerenter)': 'isPointed.set(true)',
    '(pointerleave)': 'isPointed.set(false)',
    '(focusin)': 'hasFocus.set(true)',
    '(focusout)': 'hasFocus.set(false)',
  },
})
export class UserListItemComponent {
  /**
   * May be undefined. The row then has no checkbox and no buttons, and `emitAction` does nothing.
   */
  readonly user = input<User>();
  readonly selected = input(false, { transform: booleanAttribute });
  /** Whether the member's details are open. */
  readonly active = input(false, { transform: booleanAttribute });
  readonly searchHighlight = input('');
  readonly showCheckbox = input(true, { transform: booleanAttribute });
  readonly showActions = input(true, { transform: booleanAttribute });
  /** Whether the selection has reached the limit for bulk operations. */
  readonly maximumSelected = input(false, { transform: booleanAttribute });
  readonly toggled = output<boolean>();
  /** Emits the extension or the phone number that the user wants to call. */
  readonly dialTo = output<string>();
  readonly actionSelected = output<UserAction>();

  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly roleRightsService = inject(RoleRightsService);
  private readonly batchLimit = toSignal(inject(ConfigStateQuery).$usersBatchLimit);

  protected readonly icons = userActionIcons;
  protected readonly labels = userActionLabels;
  protected readonly toMailLink = toMailLink;
  protected readonly slots = [0, 1, 2];
  /**
   * Kept apart from `hasFocus` so that moving the pointer away doesn't remove the buttons while
   * keyboard focus is still inside the row.
   */
  protected readonly isPointed = signal(false);
  protected readonly hasFocus = signal(false);
  protected readonly name = computed(() => getFullUserName(this.user()));
  protected readonly isInProgress = inject(UsersQuery).selectSignal(
    (users) => !!users.getValue().inProgress[this.user()?.userGuid ?? ''],
  );

  /** Users can't select themselves for bulk operations. */
  protected readonly isCheckboxShown = computed(() => {
    const user = this.user();
    return !!user && !user.is_me && !this.roleRightsService.isUserInManageMode(user);
  });
  /**
   * Separate from `isSelectable`, so that the tooltip can tell a missing permission from a reached
   * limit.
   */
  private readonly isAllowed = computed(() => {
    const user = this.user();
    return !!user && this.roleRightsService.isSelectable(user);
  });
  /**
   * A selected row stays selectable at the limit, because otherwise it could not be deselected.
   * With `maximumSelected` true, a selected row gives true and an unselected one gives false.
   */
  protected readonly isSelectable = computed(
    () => this.isAllowed() && (!this.maximumSelected() || this.selected()),
  );
  /**
   * Explains a checkbox that is visible but unusable. A missing permission takes precedence over
   * the limit: if the member is allowed and still not selectable, the limit is the one remaining
   * cause. Until the configuration delivers a limit, the text is built with 0.
   */
  protected readonly checkboxTooltip = computed(() => {
    if (this.isSelectable() || !this.isCheckboxShown()) return null;
    return this.isAllowed()
      ? getBulkOperationsLimitText(this.batchLimit() ?? 0)
      : 'Insufficient permissions to select a user with this role';
  });

  /**
   * Only the hovered or focused row has buttons, because creating them for all rows would be slow.
   */
  protected readonly buttons = computed(() => {
    // An empty result means that the buttons are hidden or there is no member. A member without
    // any permitted action still gets buttons, since `listRowButtons` returns disabled ones for an
    // empty set of actions.
    const user = this.user();
    const isShown = this.showActions() && (this.isPointed() || this.hasFocus());
    return user && isShown ? listRowButtons(this.roleRightsService.getActions(user)) : [];
  });

  /**
   * Opens the member's details, unless the click was on the checkbox, the email address, a number
   * or an action.
   */
  protected view(target: EventTarget | null): void {
    // The host passes on only clicks whose `detail` is below 2, so the second click of a double
    // click doesn't open the details again. The class names in the selector must match those in
    // the template. `closest` also climbs past this component, so an ancestor with one of these
    // classes would block the whole row.
    const element = target instanceof Element ? target : null;
    if (!element?.closest('.check, .email, .number, .actions')) this.emitAction('view');
  }

  /**
   * Actions for which `userActionToEvent` returns nothing still reach the parent, but send no
   * analytics.
   */
  protected emitAction(action: UserAction): void {
    if (!this.user()) return;
    this.actionSelected.emit(action);
    const analyticsEvent = userActionToEvent(action, 'List');
    if (analyticsEvent) {
      this.analyticsService.sendEvent(analyticsEvent, this.analyticsScreen.value);
    }
  }
}
