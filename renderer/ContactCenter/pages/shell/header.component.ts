import { Component, computed, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { StatusSelectorComponent } from '@data/statuses/selector/status-selector.component';
import { UsersQuery } from '@data/users/users.query';
import { HeaderMenuComponent } from './menu/header-menu.component';
import { HeaderNotificationsComponent } from './notices/header-notifications.component';
import { CurrentUserMenuComponent } from './user-menu/current-user-menu.component';

/** The frame at the top of every page. All but the logo loads after the configuration. */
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

  /** What this has shown once stays while the data is loaded again. */
  protected readonly isLoaded = computed(() => !this.isConfigLoading() && !this.areUsersLoading());
}
