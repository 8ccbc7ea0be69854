/*
 * Renders one member as a row with icon, highlighted name and, on request, a button for changing
 * the role. The button appears if `action` is "change-role" and the row isn't the signed-in user's
 * own; `mayChange` then decides whether it is enabled. The row changes nothing itself: a click is
 * reported to analytics and passed to the parent with the member's guid.
 */
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import { UserIconComponent } from '@data/people/user-icon.component';
import { getFullUserName, isResellerRole } from '@data/users/user-rules.model';
import type { User } from '@data/users/user.model';
import { IconArrowLeftRightComponent } from '@ui-kit/icons/icons.component';
import { SearchHighlightDirective } from '@ui-kit/search/search-highlight.directive';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/**
 * `userGuid` is the member whose role the user wants to change. Undefined if the user wants to add
 * members to the open role.
 */
export type UserListAction = { action: 'change-role'; userGuid?: string };

/** Shows a member of a role, with a button to change the member's role. */
@Component({
  selector: 'app-user-view',
  imports: [
    CutTextDirective,
    IconArrowLeftRightComponent,
    SearchHighlightDirective,
    TooltipDirective,
    UserIconComponent,
  ],
  template: `
    <app-user-icon size="pre-medium" [imageUrl]="user().avatars?.default_url" [name]="name()" />
    <b appCutText [appSearchHighlight]="highlight()">{{ name() }}</b>
    @if (action() === 'change-role' && !user().is_me) {
      <span [appTooltip]="mayChange() ? 'Change role' : 'Insufficent permissions to change role'">
        <button
          type="button"
          class="icon"
          [attr.aria-label]="'Change role of ' + name()"
          [disabled]="!mayChange()"
          (click)="changeRole()"
        >
          <app-icon-arrow-left-right />
        </button>
      </span>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--space-m);
      height: 64px;
      padding: 0 var(--space-l);
    }
    b {
      flex: 1;
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
  `,
})
export class UserViewComponent {
  readonly user = input.required<User>();
  /**
   * Any value other than "change-role" gives a row without a button.
   */
  readonly action = input('');
  readonly highlight = input('');
  /** Whether the signed-in user may move members of this role to another role. */
  readonly changeRoleAllowed = input(false, { transform: booleanAttribute });
  readonly actionSelected = output<UserListAction>();

  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly userAccessControlService = inject(UserAccessControlService);

  protected readonly name = computed(() => getFullUserName(this.user()));
  /**
   * Three conditions must hold: the parent allows changes for this role, the member's role isn't a
   * reseller role, and the access service permits the change. The cheap checks come first, so the
   * service isn't asked when they already rule it out.
   */
  protected readonly mayChange = computed(() => {
    const { role } = this.user();
    if (!this.changeRoleAllowed() || isResellerRole(role)) return false;
    return this.userAccessControlService.mayChangeUserRoleByScopes(role);
  });

  protected changeRole(): void {
    this.analyticsService.sendEvent('Change_Role', this.analyticsScreen.value);
    // The guid tells the parent which member to move. Leaving it out would mean adding members to
    // the open role instead.
    this.actionSelected.emit({ action: 'change-role', userGuid: this.user().userGuid });
  }
}
