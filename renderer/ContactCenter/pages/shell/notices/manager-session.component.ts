/*
 * Builds one sentence from several live sources. The config document supplies the manager and the
 * account, and separate queries supply the current user, the role name and the first business
 * number. The reseller check decides whether the two optional parts appear: the customer's account
 * name and the phone number.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { RolesQuery } from '@data/roles/roles.query';
import { getFullUserName, isResellerRole } from '@data/users/user-rules.model';
import { UsersQuery } from '@data/users/users.query';

/** Shown while a manager is viewing another user's account. Says which user it is. */
@Component({
  selector: 'app-manager-session',
  imports: [PhonePipe],
  template: `
    You are currently viewing
    @if (isReseller()) {
      Customer <b>{{ document().authInfo?.accountName }}</b>
    }
    User <b>{{ userName() }}</b> as <b>{{ roleName() }}</b> &nbsp;<b>{{ managerName() }}</b
    >.
    @if (isReseller()) {
      {{ firstNumber()?.number | phone }}
    }
  `,
})
export class ManagerSessionComponent {
  private readonly user = toSignal(inject(UsersQuery).current$);

  protected readonly document = inject(ConfigStateQuery).selectSignal((config) =>
    config.getValue(),
  );
  /**
   * Without a manager in the document, the role falls back to an empty string, so the check still
   * gets a string.
   */
  protected readonly isReseller = computed(() =>
    isResellerRole(this.document().managerInfo?.managerRole ?? ''),
  );
  protected readonly managerName = computed(() => this.document().managerInfo?.managerName);
  protected readonly roleName = toSignal(inject(RolesQuery).selectManagerRoleName());
  /**
   * The current user is the one being viewed. The manager's own name comes from the config
   * document.
   */
  protected readonly userName = computed(() => getFullUserName(this.user()));
  protected readonly firstNumber = toSignal(inject(BusinessNumbersQuery).selectFirst());
}
