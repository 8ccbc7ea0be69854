/*
 * Renders a toggle button whose pressed state starts from an input, changes on click and is
 * reported to the parent.
 */
import { Component, input, linkedSignal, output } from '@angular/core';

/** Toggle button that looks like a chip. */
@Component({
  selector: 'app-filter-button',
  template: `
    <button type="button" [attr.aria-pressed]="currentState()" (click)="toggle()">
      {{ text() }}
    </button>
  `,
  styles: `
    button {
      height: 24px;
      padding: 0 var(--space-m);
      border: 1px solid transparent;
      border-radius: var(--radius-round);
      background: var(--color-primary-120);
      font: var(--text-small);
      transition:
        background-color var(--animation-duration),
        border-color var(--animation-duration);

      &:hover {
        border-color: var(--border-strong);
      }
      &[aria-pressed='true'] {
        color: var(--on-action);
        background: var(--action);
      }
    }
  `,
})
export class FilterButtonComponent {
  readonly text = input.required<string>();
  readonly checked = input(false);
  readonly toggleButton = output<boolean>();

  /**
   * Writable copy of `checked`: a click changes it at once, even if the parent doesn't update the
   * input, and a later change of the input overwrites it.
   */
  protected readonly currentState = linkedSignal(this.checked);

  protected toggle(): void {
    this.currentState.update((isOn) => !isOn);
    // Emitted after the update, so the parent receives the new state.
    this.toggleButton.emit(this.currentState());
  }
}
