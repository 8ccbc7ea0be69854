/*
 * Joins the participants of a call with the users store and shows them twice: as a stack of
 * avatars in the cell and as a detailed list in the menu. Both come from `people`, so they have
 * the same order. With no participants, an empty stack is shown and there is no menu to open.
 */
import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import type { ReportParticipant } from '@data/reports/log-cells.model';
import { UserStackComponent } from '@data/people/user-stack.component';
import { UsersQuery } from '@data/users/users.query';
import { CellMenuComponent } from '../cell-menu.component';
import { ParticipantItemComponent } from './participant-item.component';

/** Lists the participants of a call except its owner. */
@Component({
  selector: 'app-participants',
  imports: [CellMenuComponent, ParticipantItemComponent, UserStackComponent],
  template: `
    @if (people().length) {
      <app-cell-menu label="Participants" [details]="details">
        <app-user-stack [users]="usersInStack()" [maxCount]="5" />
      </app-cell-menu>
    } @else {
      <app-user-stack />
    }
    <ng-template #details>
      <ul>
        @for (person of people(); track $index) {
          <li><app-participant-item [item]="person" /></li>
        }
      </ul>
    </ng-template>
  `,
  styleUrl: './participants.component.scss',
  host: { '[class.wide]': 'wide()' },
})
export class ParticipantsComponent {
  readonly participants = input.required<readonly ReportParticipant[]>();
  readonly wide = input(false, { transform: booleanAttribute });

  /**
   * Recalculates when the input or the users store changes, so names appear once the users are
   * loaded. A participant without a matching user stays in the list with `user` undefined, and the
   * row then shows the phone number.
   */
  protected readonly people = inject(UsersQuery).selectSignal((users) =>
    this.participants().map((participant) => ({
      ...participant,
      user: users.getEntity(participant.id),
    })),
  );
  /** People outside the company have no id, so the stack shows all of them as a single avatar. */
  protected readonly usersInStack = computed(() => this.people().map(({ user }) => user ?? {}));
}
