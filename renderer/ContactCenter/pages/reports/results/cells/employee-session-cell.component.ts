import { booleanAttribute, Component, inject, input } from '@angular/core';
import { DurationPipe } from '@core/utils/pipes/duration.pipe';
import { UserIconComponent } from '@data/people/user-icon.component';
import { getFullUserName } from '@data/users/user-rules.model';
import { UsersQuery } from '@data/users/users.query';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { DayPipe } from './period.pipes';

/**
 * Shows when an employee was online. If the session started before the report's period or ended
 * after it, the cell shows the start or end of the period instead, in italics.
 */
@Component({
  selector: 'app-employee-session-cell',
  imports: [CutTextDirective, DayPipe, DurationPipe, UserIconComponent],
  template: `
    @if (user(); as user) {
      <app-user-icon
        size="pre-small"
        [imageUrl]="user.avatars?.small_url"
        [name]="getFullUserName(user)"
      />
      <div class="texts">
        @if (startSession() && endSession()) {
          <div class="line">
            <span [class.cut]="truncated() === 'Head'">{{ startSession()! | day }}</span>
            –
            <span [class.cut]="truncated() === 'Tail'">{{ endSession()! | day }}</span>
          </div>
        }
        <div class="second-line" appCutText>
          {{ getFullUserName(user) }} <span class="dot">•</span>
          {{ durationSec() | duration: 'period' }}
        </div>
      </div>
    } @else if (!areUsersLoaded()) {
      <span class="skeleton skeleton-animation__light"></span>
    }
  `,
  styleUrl: './employee-session-cell.component.scss',
  host: { '[class.wide]': 'wide()' },
})
export class EmployeeSessionCellComponent {
  readonly employeeId = input.required<string>();
  readonly startSession = input<string | null>();
  readonly endSession = input<string | null>();
  readonly durationSec = input<number | null>();
  /**
   * Whether part of the session is outside the report's period: "Head" if the session started
   * before the period, "Tail" if it ended after the period, otherwise "Not".
   */
  readonly truncated = input<string | null>('Not');
  readonly wide = input(false, { transform: booleanAttribute });

  private readonly usersQuery = inject(UsersQuery);
  protected readonly getFullUserName = getFullUserName;
  protected readonly user = this.usersQuery.selectSignal((users) =>
    users.getEntity(this.employeeId()),
  );
  protected readonly areUsersLoaded = this.usersQuery.selectSignal((users) => users.getHasCache());
}
