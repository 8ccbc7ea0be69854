import { Component, input, output } from '@angular/core';
import { ContentEmptyDirective } from '@ui-kit/directives/content-empty.directive';

/**
 * A card with a heading and some text, for example to explain why a feature can't be used. Content
 * with the `footer` attribute is shown below the frame.
 */
@Component({
  selector: 'app-information-menu',
  imports: [ContentEmptyDirective],
  template: `
    @if (appearance() === 'classic') {
      <h5>{{ header() }}</h5>
    }
    <div #frame class="frame">
      @if (appearance() === 'outline') {
        <h5>{{ header() }}</h5>
      }
      <div
        class="body"
        appContentEmpty
        className="content-empty"
        [appContentEmptyWrapper]="appearance() === 'classic' ? frame : undefined"
      >
        <ng-content />
      </div>
    </div>
    <footer appContentEmpty className="content-empty"><ng-content select="[footer]" /></footer>
    @if (button(); as button) {
      <button type="button" class="secondary" (click)="buttonClicked.emit()">{{ button }}</button>
    }
  `,
  styleUrl: './information-menu.component.scss',
  host: { '[class]': 'appearance()' },
})
export class InformationMenuComponent {
  readonly header = input<string>();
  readonly appearance = input<'outline' | 'classic'>('outline');
  /** The text of the button. If undefined, there is no button. */
  readonly button = input<string>();

  readonly buttonClicked = output();
}
