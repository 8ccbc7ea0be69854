/*
 * Hosts the roles page and starts what it needs: it records the page view, refreshes the roles and
 * keeps the users' legacy flags current. Opening or creating a role is done by navigating, so the
 * URL decides what the router outlet shows. The current action comes back from the view state as a
 * signal.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Router, RouterOutlet } from '@angular/router';
import { AccessControlService } from '@core/access-control/access-control.service';
import { AnalyticsScreenName } from '@core/analytics/analytics-names.model';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { RoutePaths } from '@core/routing/route-paths.model';
import { RolesQuery } from '@data/roles/roles.query';
import { UsersQuery } from '@data/users/users.query';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import type { WebphoneItemSize } from '@webphone/panel/ui-state/webphone-ui-state.store';
import { WebphoneComponent } from '@webphone/panel/webphone.component';
import { RolesListComponent } from './list/roles-list.component';
import { UsersPanelComponent } from './members/users-panel.component';
import { RolesViewStateQuery } from './state/roles-view-state.query';

/** The page on which managers view and edit roles, and assign them to people. */
@Component({
  selector: 'app-roles-page',
  imports: [
    LoadFailureComponent,
    RolesListComponent,
    RouterOutlet,
    UsersPanelComponent,
    WebphoneComponent,
  ],
  templateUrl: './roles-page.component.html',
  styleUrl: './roles-page.component.scss',
})
export class RolesPageComponent {
  private readonly accessControlService = inject(AccessControlService);
  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly router = inject(Router);
  protected readonly rolesQuery = inject(RolesQuery);

  protected readonly mayManage = computed(() =>
    this.accessControlService.isAllowed('full', 'roles'),
  );
  /**
   * Undefined until the query emits its first value, because `toSignal` gets no initial value
   * here.
   */
  protected readonly uiAction = toSignal(inject(RolesViewStateQuery).uiAction$);
  protected readonly hasFailed = this.rolesQuery.selectSignal((roles) => roles.hasLoadFailed());
  protected readonly webphoneState = signal<WebphoneItemSize>('small');

  constructor() {
    // Must be set before any event is sent from this page, because `createRole` reads the screen
    // name from this shared object.
    this.analyticsScreen.value = AnalyticsScreenName.Roles;
    this.analyticsService.sendPageView(AnalyticsScreenName.Roles);
    // The result isn't awaited. A failed load reaches the template through `hasFailed`.
    void this.rolesQuery.refresh();
    inject(UsersQuery).keepLegacyFlagsCurrent();
  }

  protected createRole(): void {
    this.analyticsService.sendEvent('Create_Custom_Role_New', this.analyticsScreen.value);
    // The leading slash makes the path absolute, so it works from any child route. No role to copy
    // is passed, so the editor starts without one.
    void this.router.navigate(['/', RoutePaths.roles, 'new']);
  }

  protected openRole(id: string): void {
    void this.router.navigate(['/', RoutePaths.roles, id]);
  }
}
