/*
 * Lets a form edit a time zone through a button that opens a menu of the configured zones. The
 * form writes the chosen id through `writeValue`, and a pick in the menu travels back through
 * `choose` to the callback that the form registered. Both paths end in the `timezoneId` signal,
 * from which the button text, the marked menu entry and the "(Profile time zone)" hint are
 * derived.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import { MatMenuTrigger } from '@angular/material/menu';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { IconChevronDownComponent, IconCloseComponent } from '@ui-kit/icons/icons.component';
import { ChoiceMenuComponent } from '@ui-kit/menus/choice-menu.component';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';

@Component({
  selector: 'app-timezone-selector',
  imports: [
    ChoiceMenuComponent,
    CutTextDirective,
    IconChevronDownComponent,
    IconCloseComponent,
    MatMenuTrigger,
  ],
  template: `
    <button
      type="button"
      id-test="timezone-button"
      #trigger="matMenuTrigger"
      [attr.aria-label]="'Timezone: ' + name()"
      [class.open]="trigger.menuOpen"
      [matMenuTriggerFor]="menu.menu()"
    >
      <span class="name" appCutText>{{ name() }}</span>
      @if (name() && timezoneId() === initialTimezoneId()) {
        <span class="mark">(Profile time zone)</span>
      }
      <span class="icon">
        @if (trigger.menuOpen) {
          <app-icon-close animate.enter="fade-in" animate.leave="fade-out" />
        } @else {
          <app-icon-chevron-down animate.enter="fade-in" animate.leave="fade-out" />
        }
      </span>
    </button>
    <app-choice-menu
      #menu
      listTestId="timezone-selector__list"
      [choices]="choices()"
      [chosenId]="timezoneId()"
      [width]="400"
      (chosen)="choose($event)"
    />
  `,
  styleUrl: './timezone-selector.component.scss',
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: TimezoneSelectorComponent, multi: true }],
})
export class TimezoneSelectorComponent implements ControlValueAccessor {
  /** The time zone before the user's changes. The field marks it as "(Profile time zone)". */
  readonly initialTimezoneId = input<string | null>(null);

  /**
   * Starts as an empty list, so the menu and the name can be computed before the configuration
   * delivers its zones.
   */
  private readonly zones = toSignal(inject(ConfigStateQuery).selectTimezones(), {
    initialValue: [],
  });
  protected readonly choices = computed(() =>
    this.zones().map(({ Id, Name }) => ({
      id: Id,
      label: Name,
      testId: `date-range-picker-timezone-${Id}`,
    })),
  );
  /**
   * Follows the input until the form or the menu sets another id. A new value of the input
   * replaces that id again.
   */
  protected readonly timezoneId = linkedSignal(() => this.initialTimezoneId());
  /**
   * Empty while the zones are missing or the id is unknown. The template relies on this to hide
   * the profile hint, which would otherwise appear when both ids are null.
   */
  protected readonly name = computed(
    () => this.zones().find(({ Id }) => Id === this.timezoneId())?.Name ?? '',
  );
  /**
   * Does nothing until the form registers its callback, so `choose` can call it without a check.
   */
  private report: (timezoneId: string) => void = () => undefined;

  /**
   * Doesn't call `report`, because the value comes from the form itself.
   */
  writeValue(timezoneId: string | null): void {
    this.timezoneId.set(timezoneId);
  }

  registerOnChange(report: (timezoneId: string) => void): void {
    this.report = report;
  }

  registerOnTouched(): void {
    // Not needed, because no error message depends on whether this field was touched.
  }

  protected choose(timezoneId: string): void {
    this.timezoneId.set(timezoneId);
    this.report(timezoneId);
  }
}
