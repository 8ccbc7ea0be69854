/*
 * Wraps a native range input as a controlled slider that keeps no value of its own, so the parent
 * has to write each emitted value back to `value`.
 */
import { booleanAttribute, Component, input, output } from '@angular/core';

/** Slider for a percentage. Emits every change while the user is dragging it. */
@Component({
  selector: 'app-webphone-level-slider',
  template: `
    <input
      #field
      type="range"
      min="0"
      max="100"
      [attr.aria-label]="label()"
      [disabled]="disabled()"
      [style.--filled]="value() / 100"
      [value]="value()"
      (input)="valueChange.emit(field.valueAsNumber)"
    />
  `,
  styleUrl: './level-slider.component.scss',
})
export class LevelSliderComponent {
  readonly label = input.required<string>();
  /**
   * From 0 to 100. The style gets it as a fraction, for example 0.4 for 40.
   */
  readonly value = input.required<number>();
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly valueChange = output<number>();
}
