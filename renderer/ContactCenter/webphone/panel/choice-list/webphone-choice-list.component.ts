import { afterNextRender, Component, ElementRef, inject, input, output } from '@angular/core';
import { ArrowKeysDirective } from '@ui-kit/directives/arrow-keys.directive';
import { IconCheckComponent } from '@ui-kit/icons/icons.component';
import { PopupBodyDirective } from '@ui-kit/popup/popup-body.directive';

/** An entry in the menu. `detail` is shown to the right of the title. */
export type WebphoneChoice = { id: string; title: string; detail?: string };

/**
 * Menu list in which the user chooses one entry. Focus starts on the current choice. The parent
 * component must close the menu.
 */
@Component({
  selector: 'app-webphone-choice-list',
  imports: [IconCheckComponent],
  template: `
    @for (choice of choices(); track choice.id) {
      <button
        type="button"
        role="menuitemradio"
        [class.chosen]="choice.id === chosenId()"
        [attr.aria-checked]="choice.id === chosenId()"
        (click)="chosen.emit(choice.id)"
      >
        <span class="title">{{ choice.title }}</span>
        @if (choice.detail; as detail) {
          <span class="detail">{{ detail }}</span>
        }
        <app-icon-check class="icon--16px" role="img" aria-label="Icon check" />
      </button>
    }
  `,
  styleUrl: './webphone-choice-list.component.scss',
  hostDirectives: [PopupBodyDirective, ArrowKeysDirective],
})
export class WebphoneChoiceListComponent {
  readonly choices = input.required<readonly WebphoneChoice[]>();
  readonly chosenId = input<string>();
  readonly chosen = output<string>();

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => {
      const row = element.querySelector<HTMLElement>('.chosen') ?? element.querySelector('button');
      row?.focus({ preventScroll: true });
      row?.scrollIntoView({ block: 'nearest' });
    });
  }
}
