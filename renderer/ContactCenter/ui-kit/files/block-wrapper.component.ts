/*
 * Draws a frame around projected content and, depending on the state, a panel with a text below
 * it. The state selects the panel, while the look of the frame depends on separate inputs, so a
 * warning doesn't also mark the frame as an error. The component never changes its state: both of
 * its buttons only emit, and the parent reacts by setting new inputs.
 */
import { booleanAttribute, Component, input, output } from '@angular/core';
import { ChevronComponent } from '@ui-kit/buttons/chevron.component';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { IconDangerComponent } from '@ui-kit/icons/icons.component';
import { InlineLoaderSComponent } from '@ui-kit/loaders/inline-loader.component';

/**
 * The template compares the state with the literal strings `Progress` and `Warning`, so a changed
 * value must be changed there too.
 */
export const BlockModeState = {
  Normal: 'Normal',
  Progress: 'Progress',
  Warning: 'Warning',
} as const;
/**
 * The union of the values above. It shares the name of the constant, so one import serves as both
 * type and value.
 */
export type BlockModeState = (typeof BlockModeState)[keyof typeof BlockModeState];

/** A frame with a close button, for example around a drop zone. Can show progress or a warning. */
@Component({
  selector: 'app-block-wrapper',
  imports: [ChevronComponent, IconDangerComponent, IconLabelDirective, InlineLoaderSComponent],
  template: `
    @if (!hideCloseButton()) {
      <button
        type="button"
        app-chevron
        icon="close"
        class="close"
        aria-label="Cancel"
        appIconLabel="Cancel"
        matTooltipPosition="above"
        [class.auto-hide]="autoHideCloseButton()"
        (click)="undoChanges.emit()"
      ></button>
    }
    <div class="frame" [class.solid]="solid()" [class.active]="active()" [class.error]="error()">
      <ng-content />
    </div>
    @if (state() === 'Progress') {
      <div class="panel">
        <app-inline-loader-s />
        <span>{{ text() }}</span>
        <button type="button" class="secondary" (click)="undoChangesProgress.emit()">Cancel</button>
      </div>
    } @else if (state() === 'Warning') {
      <div class="panel">
        <app-icon-danger class="icon--16px" />
        <span>{{ text() }}</span>
      </div>
    }
  `,
  styleUrl: './block-wrapper.component.scss',
})
export class BlockWrapperComponent {
  /** Highlights the frame, for example while the user drags a file over it. */
  readonly active = input(false, { transform: booleanAttribute });
  readonly error = input(false, { transform: booleanAttribute });
  readonly solid = input(false, { transform: booleanAttribute });
  readonly hideCloseButton = input(false, { transform: booleanAttribute });
  /** Whether the close button is visible only on hover and keyboard focus. */
  readonly autoHideCloseButton = input(true, { transform: booleanAttribute });
  /**
   * `Normal` shows no panel, so `text` appears only in the other two states.
   */
  readonly state = input<BlockModeState>(BlockModeState.Normal);
  readonly text = input('');

  /**
   * Emitted by the close button in the corner, which stays available during progress unless
   * `hideCloseButton` is set.
   */
  readonly undoChanges = output();
  /**
   * Emitted by the "Cancel" button of the progress panel. It is separate from `undoChanges`, so
   * that the parent can tell the two buttons apart.
   */
  readonly undoChangesProgress = output();
}
