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

/** A field to search and choose a state of the USA or a province of Canada. */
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
  /** Marks a missing choice also before the user has visited the field. */
  readonly error = input(false);

  protected readonly id = `state-${++lastId}`;
  private readonly code = signal<string | null>(null);
  private readonly isTouched = signal(false);
  protected readonly state = computed(() => findState(this.country(), this.code()));
  protected readonly isInvalid = computed(
    () => !this.state() && (this.isTouched() || this.error()),
  );
  /** What is typed, until the list closes. */
  protected readonly text = linkedSignal(() => this.toLabel(this.code()));
  /** Null shows all: opening the list forgets the last search. */
  private readonly search = signal<string | null>(null);
  protected readonly found = computed(() => {
    const search = this.search();
    const states = listStates(this.country());
    return search === null ? states : states.filter((state) => matchesFilter(state, search));
  });

  protected readonly toLabel = (code: string | null): string =>
    findState(this.country(), code)?.label ?? '';

  private report: (code: string) => void = () => undefined;
  private reportTouched: () => void = () => undefined;

  writeValue(code: string | null): void {
    this.code.set(code);
  }

  registerOnChange(report: (code: string) => void): void {
    this.report = report;
  }

  registerOnTouched(reportTouched: () => void): void {
    this.reportTouched = reportTouched;
  }

  protected type(text: string): void {
    this.text.set(text);
    this.search.set(text);
    if (!text) this.choose('');
  }

  protected choose(code: string): void {
    this.code.set(code);
    this.report(code);
  }

  /** A search that finds a single state chooses it. Any other text gives way to the last choice. */
  protected close(): void {
    const [state, ...others] = this.found();
    if (this.search() && state && others.length === 0) this.choose(state.value);
    this.search.set(null);
    this.text.set(this.toLabel(this.code()));
    this.touch();
  }

  protected touch(): void {
    this.isTouched.set(true);
    this.reportTouched();
  }
}
