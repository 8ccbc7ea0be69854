/*
 * Looks up the agent for the given guid and derives the card's name and menu options from the
 * result. The options combine three sources that become available at different times: a report
 * link, a supervise link and the right to supervise the agent's role. Each one is a signal, so the
 * menu is rebuilt when one of them changes. The links are keyed by the guid of the loaded user,
 * not by the input, so they depend on the user's data being there.
 */
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { LocationService } from '@core/platform/location.service';
import { membersRouting } from '@core/routing/members-routing';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import { UserIconComponent } from '@data/people/user-icon.component';
import { UserRoleComponent } from '@data/people/user-role.component';
import { ReportProfilesQuery } from '@data/reports/profiles/report-profiles.query';
import { RolesQuery } from '@data/roles/roles.query';
import { SupervisorBadgeComponent } from '@data/roles/supervisor-badge.component';
import { StatusSelectorComponent } from '@data/statuses/selector/status-selector.component';
import { getFullUserName } from '@data/users/user-rules.model';
import { UsersQuery } from '@data/users/users.query';
import { IconEyeComponent, IconProfileComponent } from '@ui-kit/icons/icons.component';
import type { OptionsMenuOption } from '@ui-kit/menus/options-menu.component';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { WidgetComponent } from '@ui-kit/widget/widget.component';
import { of, startWith, switchMap } from 'rxjs';
import { IconBarGraphComponent } from '../icons/supervisor-icons.component';
import { AgentInformationComponent } from './agent-information.component';

/** Shows the agent selected on the board, and lets the supervisor change the agent's status. */
@Component({
  selector: 'app-user-status-card',
  imports: [
    AgentInformationComponent,
    CutTextDirective,
    StatusSelectorComponent,
    SupervisorBadgeComponent,
    UserIconComponent,
    UserRoleComponent,
    WidgetComponent,
  ],
  templateUrl: './user-status-card.component.html',
  styleUrl: './user-status-card.component.scss',
})
export class UserStatusCardComponent {
  readonly userGuid = input<string | null>(null);
  readonly blurred = input(false, { transform: booleanAttribute });
  readonly disableSwitch = input(false, { transform: booleanAttribute });
  readonly closeClick = output();
  readonly switchClick = output();

  private readonly locationService = inject(LocationService);
  private readonly membersRoutes = inject(membersRouting);
  private readonly rolesQuery = inject(RolesQuery);
  private readonly router = inject(Router);
  private readonly userAccessControlService = inject(UserAccessControlService);
  private readonly usersQuery = inject(UsersQuery);

  protected readonly user = this.usersQuery.selectSignal((users) =>
    users.getEntity(this.userGuid() ?? ''),
  );
  protected readonly name = computed(() => getFullUserName(this.user()));

  /**
   * Changes only when another user is loaded. Updates to other fields of the same user leave the
   * value equal, so `superviseLink` isn't selected again.
   */
  private readonly loadedUserGuid = computed(() => this.user()?.userGuid);
  /**
   * `startWith(null)` removes the previous agent's link while the new one is being selected.
   * Otherwise the menu could open the supervise link of the wrong agent.
   */
  private readonly superviseLink = toSignal(
    toObservable(this.loadedUserGuid).pipe(
      switchMap((guid) =>
        guid ? this.usersQuery.selectSuperviseLink(guid).pipe(startWith(null)) : of(null),
      ),
    ),
  );
  private readonly reportLink = inject(ReportProfilesQuery).selectSignal((profiles) =>
    profiles.getReportLinkByUser(this.loadedUserGuid() ?? ''),
  );
  private readonly role = computed(() => this.user()?.role);
  /**
   * `switchMap` also drops the pending answer for an earlier role, so a slow check can't overwrite
   * a newer one. A missing role gives false.
   */
  private readonly maySupervise = toSignal(
    toObservable(this.role).pipe(
      switchMap((role) => (role ? this.rolesQuery.selectById(role) : of(undefined))),
      switchMap(async (role) => !!role && this.userAccessControlService.maySupervise(role)),
    ),
  );
  /**
   * Empty until the user is loaded, and for supervisors who may not view users. Otherwise
   * 'Profile' is always there and comes last: with a report link but no right to supervise, the
   * menu is 'Reports', 'Profile'.
   */
  protected readonly options = computed((): OptionsMenuOption[] => {
    const guid = this.loadedUserGuid();
    if (!guid || !this.userAccessControlService.mayViewUsers()) return [];
    const options: OptionsMenuOption[] = [];
    const reportLink = this.reportLink();
    if (reportLink) {
      options.push({
        label: 'Reports',
        icon: IconBarGraphComponent,
        action: () => void this.router.navigateByUrl(reportLink),
      });
    }
    const superviseLink = this.superviseLink();
    // Both values start out undefined, so the option stays hidden until the link and the
    // permission are known.
    if (superviseLink && this.maySupervise()) {
      options.push({
        label: 'Supervise',
        icon: IconEyeComponent,
        action: () => this.locationService.goTo(superviseLink),
      });
    }
    options.push({
      label: 'Profile',
      icon: IconProfileComponent,
      action: () => void this.router.navigate([...this.membersRoutes.view, guid]),
    });
    return options;
  });
}
