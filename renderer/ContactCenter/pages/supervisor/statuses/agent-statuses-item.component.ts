/*
 * Draws one agent as a button, starting from nothing but a guid. The guid is the key for the user,
 * the status id and the full status, which are looked up in the shared stores and feed the
 * template. The tile doesn't hold the selection: it emits the guid on a click and waits for its
 * parent to change `isSelected`.
 */
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { UserIconComponent } from '@data/people/user-icon.component';
import { ActiveStatusesQuery } from '@data/statuses/active-statuses.query';
import { StatusLabelComponent } from '@data/statuses/status-label.component';
import { getFullUserName } from '@data/users/user-rules.model';
import { UsersQuery } from '@data/users/users.query';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { switchMap } from 'rxjs';
import { StatusTimerComponent } from './status-timer.component';

/** An agent's tile on the board. It shows their status and how long they have been in it. */
@Component({
  selector: 'app-agent-statuses-item',
  imports: [CutTextDirective, StatusLabelComponent, StatusTimerComponent, UserIconComponent],
  template: `
    <button type="button" [attr.aria-pressed]="isSelected()" (click)="select()">
      <app-user-icon size="pre-medium" [name]="name()" [imageUrl]="user()?.avatars?.small_url" />
      <span class="texts">
        <span class="status">
          <app-status-label [statusId]="statusId()" [innerPresence]="innerPresence()" />
          @if (start(); as start) {
            <app-status-timer [start]="start" />
          }
        </span>
        <span class="name" appCutText>{{ name() }}</span>
      </span>
    </button>
  `,
  styleUrl: './agent-statuses-item.component.scss',
})
export class AgentStatusesItemComponent {
  readonly userGuid = input<string | null>('');
  readonly isSelected = input(false, { transform: booleanAttribute });
  readonly agentSelected = output<string>();

  private readonly activeStatusesQuery = inject(ActiveStatusesQuery);
  /**
   * Replaces null with a string, so that the lookups below don't have to handle null.
   */
  private readonly guid = computed(() => this.userGuid() ?? '');
  /**
   * May be undefined if the store has no such user, which is why the template reads the avatar
   * with `?.`.
   */
  protected readonly user = inject(UsersQuery).selectSignal((users) =>
    users.getEntity(this.guid()),
  );
  protected readonly name = computed(() => getFullUserName(this.user()));
  /** Only the id of the status, because the status itself may still be loading. */
  protected readonly statusId = toSignal(
    toObservable(this.guid).pipe(switchMap((guid) => this.activeStatusesQuery.selectMain(guid))),
  );
  /**
   * The full record, read apart from `statusId`. It supplies the details that the id alone can't
   * give: the inner presence and the time of the last change.
   */
  private readonly status = this.activeStatusesQuery.selectSignal((statuses) =>
    statuses.getEntity(this.guid()),
  );
  protected readonly innerPresence = computed(() => this.status()?.innerPresence);
  /**
   * While this is undefined, the template leaves out the timer, whose `start` input is required.
   */
  protected readonly start = computed(() => this.status()?.lastChange);

  protected select(): void {
    // A click on the selected tile emits nothing, so a tile can select its agent but can't clear
    // the selection.
    if (this.guid() && !this.isSelected()) this.agentSelected.emit(this.guid());
  }
}
