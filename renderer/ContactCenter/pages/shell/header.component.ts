import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink, RouterLinkActive } from '@angular/router';
import { AccessControlService } from '@core/access-control/access-control.service';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { WINDOW_CONFIG } from '@core/platform/window';
import { RoutePaths } from '@core/routing/route-paths.model';
import { AutodialerAccessControlService } from '@data/access/autodialer-access-control.service';
import { ReportAccessControlService } from '@data/access/report-access-control.service';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import { StatusSelectorComponent } from '@data/statuses/selector/status-selector.component';
import { getFullUserName } from '@data/users/user-rules.model';

@Component({
  selector: 'app-header',
  imports: [RouterLink, RouterLinkActive, StatusSelectorComponent],
  templateUrl: './header.component.html',
  styleUrl: './header.component.scss',
  host: { class: 'dark' },
})
export class HeaderComponent {
  private readonly accessControlService = inject(AccessControlService);
  private readonly autodialerAccessControlService = inject(AutodialerAccessControlService);
  private readonly reportAccessControlService = inject(ReportAccessControlService);
  private readonly userAccessControlService = inject(UserAccessControlService);
  private readonly config = toSignal(inject(ConfigStateQuery).$config);

  protected readonly loginUrl = inject(WINDOW_CONFIG).loginUrl;
  protected readonly accountName = computed(() => this.config()?.authInfo.accountName);
  protected readonly userName = computed(() => getFullUserName(this.config()?.profile));

  /** Follows the user's rights. */
  protected readonly entries = computed(() => {
    const mayView = (scope: string) => this.accessControlService.isAllowed('view', scope);
    const entries = [
      [RoutePaths.agentWorkplace, 'Agent', mayView('contactcenter:agent')],
      [RoutePaths.supervisorWorkplace, 'Supervisor', mayView('contactcenter:supervisor')],
      [RoutePaths.powerDialer, 'Auto dialer', this.autodialerAccessControlService.mayViewPage()],
      [RoutePaths.reports, 'Reports', this.reportAccessControlService.mayViewPage()],
      [RoutePaths.members, 'Members', this.userAccessControlService.mayViewUsers()],
      [RoutePaths.roles, 'Roles', mayView('roles')],
      [RoutePaths.statuses, 'Statuses', mayView('statuses')],
    ] as const;
    return entries
      .filter(([, , isAllowed]) => isAllowed)
      .map(([path, label]) => ({ path: `/${path}`, label }));
  });
}
