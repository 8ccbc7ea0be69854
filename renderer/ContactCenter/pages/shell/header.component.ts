import { Component, computed, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { StatusSelectorComponent } from '@data/statuses/selector/status-selector.component';
import { UsersQuery } from '@data/users/users.query';
import { HeaderMenuComponent } from './menu/header-menu.component';
import { HeaderNotificationsComponent } from './notices/header-notifications.component';
import { CurrentUserMenuComponent } from './user-menu/current-user-menu.component';

/**
 * The header of all pages except onboarding. Shows only the logo until the configuration and users
 * have loaded.
 */
@Component({
  selector: 'app-header',
  imports: [
    CurrentUserMenuComponent,
    HeaderMenuComponent,
    HeaderNotificationsComponent,
    RouterLink,
    StatusSelectorComponent,
  ],
  templateUrl: './header.component.html',
  styleUrl: './header.component.scss',
  host: { role: 'banner' },
})
export class HeaderComponent {
  private readonly isConfigLoading = inject(ConfigStateQuery).selectSignal(
    (config) => config.getValue().loading,
  );
  private readonly areUsersLoading = inject(UsersQuery).selectSignal(
    (users) => users.getValue().loading,
  );

  /** Becomes false again during a reload, but `@defer` keeps the header visible. */
  protected readonly isLoaded = computed(() => !this.isConfigLoading() && !this.areUsersLoading());
}
