import { Component, input, output, viewChild } from '@angular/core';
import { MatMenu, MatMenuContent, MatMenuItem } from '@angular/material/menu';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import type { BusinessNumber } from '@data/business-numbers/business-number.model';
import { IconCheckComponent } from '@ui-kit/icons/icons.component';

/** Lets the user choose the business number that messages are sent from. */
@Component({
  selector: 'app-message-editor-business-numbers',
  imports: [IconCheckComponent, MatMenu, MatMenuContent, MatMenuItem, PhonePipe],
  template: `
    <mat-menu class="light" yPosition="above">
      <ng-template matMenuContent>
        @for (number of businessNumbers(); track number.number) {
          <button
            mat-menu-item
            [class.selected]="number.number === activeBusinessNumber().number"
            (click)="select(number)"
          >
            <span class="row">
              <b class="name">{{ number.label }}</b>
              <span>{{ number.number | phone }}</span>
              @if (number.number === activeBusinessNumber().number) {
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
export class MessageEditorBusinessNumbersComponent {
  readonly activeBusinessNumber = input.required<BusinessNumber>();
  readonly businessNumbers = input.required<readonly BusinessNumber[]>();
  readonly businessNumberSelected = output<BusinessNumber>();

  /** Bind this menu to the button that opens it. */
  readonly menu = viewChild.required(MatMenu);

  protected select(number: BusinessNumber): void {
    // Closes the menu first, because a closing menu focuses its button. The parent component can
    // then move the focus.
    this.menu().closed.emit('click');
    this.businessNumberSelected.emit(number);
  }
}
