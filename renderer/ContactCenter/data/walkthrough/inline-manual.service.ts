/*
 * Gathers what the walkthrough player has to be told. The player id and the language come straight
 * from the window configuration, while the settings combine the current user with the account's
 * subscription data.
 */
import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { WINDOW_CONFIG } from '@core/platform/window';
import { firstValueFrom } from 'rxjs';
import { getFullUserName, isUserRole } from '../users/user-rules.model';
import type { User } from '../users/user.model';
import { UsersQuery } from '../users/users.query';

/** Describes the signed-in user to the walkthrough service. */
export type InlineManualSettings = {
  uid: number;
  email: string;
  username: string;
  name: string;
  /** When the tenant's account was created, in seconds since 1970. */
  created: number;
  /** When the user was created, in seconds since 1970. */
  usercreated: number;
  roles: string[];
  plan: string;
};

@Service()
export class InlineManualService {
  private readonly config = inject(WINDOW_CONFIG);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly usersQuery = inject(UsersQuery);

  async getPlayerId(): Promise<string | undefined> {
    return this.config.inlineManual?.playerId;
  }

  async getOptions(): Promise<{ language: string }> {
    return { language: this.config.language };
  }

  async getSettings(): Promise<InlineManualSettings> {
    // Waits for both sources, so no settings are built before a current user is known. If either
    // fails, the whole call rejects.
    const [user, account] = await Promise.all([
      firstValueFrom(this.usersQuery.current$),
      this.configStateQuery.getSubscriptionLimits(),
    ]);
    return {
      uid: user.id,
      email: user.email,
      username: user.login,
      name: getFullUserName(user),
      created: toSeconds(account.CreatedDateTime),
      usercreated: toSeconds(user.created_at),
      roles: [nameRole(user)],
      plan: account.Plan,
    };
  }
}

/**
 * Rounds down to whole seconds: 60500 ms gives 60. Text that isn't a date gives NaN.
 */
const toSeconds = (text: string) => Math.floor(Date.parse(text) / 1000);

/**
 * The legacy flag wins over the role. A role that `isUserRole` doesn't accept is reported as
 * 'CustomRole', so its own name isn't passed on.
 */
function nameRole({ is_legacy, role }: User): string {
  if (is_legacy) return 'LegacyRole';
  return isUserRole(role) ? role : 'CustomRole';
}
