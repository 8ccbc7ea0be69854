import { Component, computed, input, linkedSignal, signal } from '@angular/core';
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';
import {
  MatAutocomplete,
  MatAutocompleteOrigin,
  MatAutocompleteTrigger,
  MatOption,
} from '@angular/material/autocomplete';
import { IconChevronDownComponent } from '@ui-kit/icons/icons.component';
import { InputErrorComponent } from '@ui-kit/inputs/input-error.component';
import { findState, listStates, matchesFilter } from './emergency-address.model';

let lastId = 0;

/** A field for searching and choosing a US state or a Canadian province. */
@Component({
  selector: 'app-state-selector',
  imports: [
    IconChevronDownComponent,
    InputErrorComponent,
    MatAutocomplete,
    MatAutocompleteOrigin,
    MatAutocompleteTrigger,
    MatOption,
  ],
  templateUrl: './state-selector.component.html',
  styleUrl: './state-selector.component.scss',
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: StateSelectorComponent, multi: true }],
})
export class StateSelectorComponent implements ControlValueAccessor {
  readonly country = input<string | null>();
  /** Marks a missing state even if the user hasn't visited the field yet. */
  readonly error = input(false);

  protected readonly id = `state-${++lastId}`;
  private readonly code = signal<string | null>(null);
  private readonly isTouched = signal(false);
  protected readonly state = computed(() => findState(this.country(), this.code()));
  protected readonly isInvalid = computed(
    () => !this.state() && (this.isTouched() || this.error()),
  );
  /** The text in the field. When the list closes, the field shows the chosen state's name again. */
  protected readonly text = linkedSignal(() => this.toLabel(this.code()));
  /**
   * The search text, or null to show all states. It is reset when the list closes, so that the list
   * always opens with all states.
   */
  private readonly searchText = signal<string | null>(null);
  protected readonly matchingStates = computed(() => {
    const searchText = this.searchText();
    const states = listStates(this.country());
    if (searchText === null) return states;
    return states.filter((state) => matchesFilter(state, searchText));
  });

  protected readonly toLabel = (code: string | null): string =>
    findState(this.country(), code)?.label ?? '';

  private reportChange: (code: string) => void = () => undefined;
  private reportTouched: () => void = () => undefined;

  writeValue(code: string | null): void {
    this.code.set(code);
  }

  registerOnChange(reportChange: (code: string) => void): void {
    this.reportChange = reportChange;
  }

  registerOnTouched(reportTouched: () => void): void {
    this.reportTouched = reportTouched;
  }

  protected search(text: string): void {
    this.text.set(text);
    this.searchText.set(text);
    if (!text) this.choose('');
  }

  protected choose(code: string): void {
    this.code.set(code);
    this.reportChange(code);
  }

  /**
   * If the search matches a single state, that state is chosen. Otherwise, the field shows the
   * previous choice again.
   */
  protected close(): void {
    const matchingStates = this.matchingStates();
    const onlyMatch = matchingStates.length === 1 ? matchingStates[0] : undefined;
    if (this.searchText() && onlyMatch) this.choose(onlyMatch.value);
    this.searchText.set(null);
    this.text.set(this.toLabel(this.code()));
    this.touch();
  }

  protected touch(): void {
    this.isTouched.set(true);
    this.reportTouched();
  }
}
