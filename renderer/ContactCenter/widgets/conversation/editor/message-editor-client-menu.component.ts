/*
 * Offers the client's channels in a menu that the parent attaches to its own button. The component
 * doesn't store the choice: it emits the clicked channel, and the check mark moves only when the
 * parent passes that channel back as the active one.
 */
import { Component, input, output, viewChild } from '@angular/core';
import { MatMenu, MatMenuContent, MatMenuItem } from '@angular/material/menu';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import type { InteractionChannel } from '@data/interactions/interaction.model';
import { IconCheckComponent } from '@ui-kit/icons/icons.component';

/** Lets the user choose the client's number that messages are sent to. */
@Component({
  selector: 'app-message-editor-client-menu',
  imports: [IconCheckComponent, MatMenu, MatMenuContent, MatMenuItem, PhonePipe],
  template: `
    <mat-menu class="light" xPosition="before" yPosition="above">
      <ng-template matMenuContent>
        @for (channel of clientChannels(); track $index) {
          <button
            mat-menu-item
            [class.selected]="channel === activeClientChannel()"
            (click)="clientNumberSelected.emit(channel)"
          >
            <span class="row">
              <span class="position">{{ $index + 1 }}</span>
              <span class="name">{{ channel.phone | phone }}</span>
              @if (channel === activeClientChannel()) {
                <app-icon-check class="icon--16px" />
              }
            </span>
          </button>
        }
      </ng-template>
    </mat-menu>
  `,
  styleUrl: './number-menu.scss',
})
export class MessageEditorClientMenuComponent {
  /**
   * Compared by reference, so it must be the same object as in `clientChannels`; an equal copy
   * wouldn't be marked. If it is undefined, no channel is marked.
   */
  readonly activeClientChannel = input<InteractionChannel>();
  readonly clientChannels = input.required<readonly InteractionChannel[]>();
  /**
   * Also emits when the user clicks the channel that is already active.
   */
  readonly clientNumberSelected = output<InteractionChannel>();

  /** Bind this menu to the button that opens it. */
  readonly menu = viewChild.required(MatMenu);
}
