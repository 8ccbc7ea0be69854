/*
 * Turns the parties of a conference into a list of at most two groups. The input is split by
 * whether a party has a user, and the nested loops render the groups in order, with a divider
 * above the first entry of the second. The heading counts the ungrouped input.
 */
import { Component, computed, input } from '@angular/core';
import { partition } from '@core/utils/array-utils.model';
import { SupervisorRoleComponent } from '@data/people/supervisor-role.component';
import { UserIconComponent } from '@data/people/user-icon.component';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import type { CallParty } from '../../calls/webphone-call.model';
import { getPartyNameOrNumber } from '../../calls/party-name.model';

/** Lists the people in a conference, with clients first. */
@Component({
  selector: 'app-webphone-call-users-menu',
  imports: [CutTextDirective, SupervisorRoleComponent, UserIconComponent],
  template: `
    <h5>{{ parties().length }} members</h5>
    <ul>
      @for (group of groups(); track $index) {
        @for (party of group; track $index) {
          <li [class.divided]="$first && group !== groups()[0]">
            <app-user-icon
              dark
              size="pre-small"
              [imageUrl]="party.user?.avatars?.default_url"
              [name]="getName(party)"
            />
            <span appCutText>{{ getName(party) }}</span>
            @if (party.role === 'BargeIn') {
              <app-supervisor-role theme="dark" role="BargeIn" />
            }
          </li>
        }
      }
    </ul>
  `,
  styles: `
    :host {
      display: block;
      width: 240px;
      padding: 8px;
    }
    h5 {
      margin-bottom: 8px;
    }
    ul {
      max-height: 228px;
      overflow-y: auto;
    }
    li {
      display: flex;
      gap: 8px;
      align-items: center;
      padding-block: 4px;
    }
    .divided {
      margin-top: 4px;
      padding-top: 8px;
      border-top: 1px solid var(--border);
    }
    span {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
  `,
})
export class WebphoneCallUsersMenuComponent {
  readonly parties = input.required<readonly CallParty[]>();

  /**
   * A party without a user counts as a client. Empty groups are removed because the template draws
   * the divider by comparing with the first group: in a conference without clients, an empty first
   * group would put a divider above the first colleague.
   */
  protected readonly groups = computed(() =>
    partition(this.parties(), ({ user }) => !user).filter(({ length }) => length > 0),
  );
  /**
   * Makes the imported function available to the template, which can reach only members of the
   * class.
   */
  protected readonly getName = getPartyNameOrNumber;
}
