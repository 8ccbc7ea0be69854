/*
 * Shows a head count and a list of people, each with an icon, a name or else a phone number, and
 * the supervision mode if there is one. Rows are tracked by position, because `CallPerson` has no
 * id. Header and list read the same signal, so the count matches the rows.
 */
import { Component, computed, input } from '@angular/core';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { SupervisorRoleComponent } from '@data/people/supervisor-role.component';
import { UserIconComponent } from '@data/people/user-icon.component';
import type { CallPerson } from './live-call-row.model';

/** Lists the participants of a conference, or the supervisors of a call. Set only one input. */
@Component({
  selector: 'app-realtime-call-item-menu',
  imports: [PhonePipe, SupervisorRoleComponent, UserIconComponent],
  template: `
    <header>{{ members().length }} members</header>
    <ul>
      @for (member of members(); track $index) {
        <li>
          <app-user-icon size="pre-small" [imageUrl]="member.avatar" [name]="member.name" />
          <span class="name">{{ member.name || (member.phone | phone) }}</span>
          @if (member.supervisorRole; as role) {
            <app-supervisor-role [role]="role" />
          }
        </li>
      }
    </ul>
  `,
  styles: `
    :host {
      display: block;
      min-width: 200px;
      max-width: 320px;
      padding: var(--space-m) var(--space-l);
    }
    header {
      margin-bottom: var(--space-s);
      color: var(--text-muted);
      font: var(--text-small);
    }
    li {
      display: flex;
      align-items: center;
      gap: var(--space-s);
      padding: var(--space-xs) 0;
    }
    .name {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
  `,
})
export class RealtimeCallItemMenuComponent {
  readonly supervisors = input<readonly CallPerson[]>([]);
  /**
   * Takes precedence over `supervisors` as soon as it has an entry.
   */
  readonly conference = input<readonly CallPerson[]>([]);

  /**
   * Picks one list and never merges them: three conference members and one supervisor show '3
   * members', while an empty conference and one supervisor show '1 members'.
   */
  protected readonly members = computed(() =>
    this.conference().length ? this.conference() : this.supervisors(),
  );
}
