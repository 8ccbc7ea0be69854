/*
 * Shows the widget wrapper in five setups: plain, closable, with a menu, blurrable and low. Three
 * signals hold the state, and the buttons and widget events write to them in the template. The
 * widgets report clicks but do not change these signals themselves, so closing and blurring work
 * because the handlers here update the inputs or the view.
 */
import { Component, signal } from '@angular/core';
import { IconCalendarComponent, IconSettingsComponent } from '@ui-kit/icons/icons.component';
import type { OptionsMenuOption } from '@ui-kit/menus/options-menu.component';
import { WidgetComponent } from '@ui-kit/widget/widget.component';
import { fillerSentence } from './filler';

@Component({
  selector: 'app-widget-demo',
  imports: [WidgetComponent],
  template: `
    <h2>Widget Wrapper</h2>
    <div class="controls">
      <button type="button" class="primary" (click)="empty.set(!empty())">Toggle Emptiness</button>
      <button type="button" class="primary" (click)="blurred.set(!blurred())">Toggle Blur</button>
    </div>
    <div class="demo-panel">
      <app-widget
        [empty]="empty()"
        [placeholderTitle]="placeholderTitle"
        [placeholderDescription]="placeholderDescription"
      >
        <p>{{ text.repeat(4) }}</p>
      </app-widget>
      @if (closed()) {
        <button type="button" class="secondary" (click)="closed.set(false)">
          Show closed widget
        </button>
      } @else {
        <app-widget
          closable
          [empty]="empty()"
          [placeholderTitle]="placeholderTitle"
          [placeholderDescription]="placeholderDescription"
          (closeClick)="closed.set(true)"
        >
          This widget can be closed
        </app-widget>
      }
      <app-widget
        [empty]="empty()"
        [options]="options"
        [placeholderTitle]="placeholderTitle"
        [placeholderDescription]="placeholderDescription"
      >
        Widget with option menu
      </app-widget>
      <app-widget
        closable
        [empty]="empty()"
        [blurred]="blurred()"
        [options]="options"
        [placeholderTitle]="placeholderTitle"
        [placeholderDescription]="placeholderDescription"
        (switchClick)="blurred.set(!blurred())"
      >
        Widget which can be blurred
      </app-widget>
      <app-widget class="low" bottom [empty]="empty()" [placeholderTitle]="placeholderTitle">
        {{ text }}
      </app-widget>
    </div>
  `,
  styles: `
    .controls {
      display: flex;
      gap: 16px;
      margin-bottom: 16px;
    }
    .demo-panel {
      align-items: end;
      gap: 24px;
      padding: 24px 16px 0;
      background: var(--surface-sunken);
    }
    app-widget {
      width: 320px;
      height: 400px;
    }
    .low {
      height: 100px;
    }
  `,
})
export class WidgetDemoComponent {
  /**
   * Shared by all five widgets, so one click switches each of them between its content and the
   * placeholder.
   */
  protected readonly empty = signal(false);
  /**
   * Closing takes the second widget out of the view and puts a button in its place. Showing it
   * again creates a new widget instance, so state kept inside the old one is gone.
   */
  protected readonly closed = signal(false);
  /**
   * Written from two places, the button at the top and the `switchClick` event of the fourth
   * widget, but bound to that widget alone.
   */
  protected readonly blurred = signal(false);

  /**
   * The first widget repeats this sentence four times to fill its height of 400px, while the low
   * widget shows it once in 100px.
   */
  protected readonly text = fillerSentence;
  protected readonly placeholderTitle = 'Widget is empty';
  /**
   * The low widget does not bind this description, so its placeholder has a title alone.
   */
  protected readonly placeholderDescription =
    "Change the input property `empty` to truthy value to see the widget's content";
  /**
   * The third and fourth widgets receive this same array, so a change to an option affects both
   * menus.
   */
  protected readonly options: OptionsMenuOption[] = [
    {
      label: 'Details',
      icon: IconCalendarComponent,
      testId: 'widget__option_details',
      // `alert` blocks the page until it is dismissed, which makes it plain that the option's
      // action ran.
      action: () => alert('Details!'),
    },
    { label: 'Settings', icon: IconSettingsComponent, action: () => alert('Settings') },
  ];
}
