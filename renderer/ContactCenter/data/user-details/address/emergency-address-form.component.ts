/*
 * Presents an address form group that the parent creates and passes in, so the values and
 * validators stay with the parent. Errors depend on the touched state of the controls:
 * `emptyError$` marks the whole form as touched, the form's events then refresh the view, and
 * `isMissing` decides for a single field.
 */
import { Component, inject, input } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { type FormControl, type FormGroup, ReactiveFormsModule } from '@angular/forms';
import { InputComponent } from '@ui-kit/inputs/input.component';
import { combineLatest, switchMap } from 'rxjs';
import type { EmergencyAddress } from '../user-details.model';
import { AddressEditorService } from './address-editor.service';
import { StateSelectorComponent } from './state-selector.component';

/**
 * `Required` gives the optional `address_line_2` a control too.
 */
export type EmergencyAddressForm = FormGroup<{
  [Field in keyof Required<EmergencyAddress>]: FormControl<string>;
}>;

/** The fields of an address in the USA or Canada. */
@Component({
  selector: 'app-emergency-address-form',
  imports: [InputComponent, ReactiveFormsModule, StateSelectorComponent],
  templateUrl: './emergency-address-form.component.html',
  styleUrl: './emergency-address-form.component.scss',
  host: { '[class]': 'viewType()' },
})
export class EmergencyAddressFormComponent {
  readonly form = input.required<EmergencyAddressForm>();
  readonly viewType = input<'onboarding' | 'profile'>('onboarding');

  protected readonly fields = [
    { name: 'house_number', label: 'Street Number', error: 'Street Number is required' },
    {
      name: 'street_name',
      label: 'Street Name',
      error: 'Street Name is required',
      maxLength: 100,
    },
    { name: 'address_line_2', label: 'Apartment, Suite, etc.', error: '', maxLength: 60 },
    { name: 'city', label: 'City', error: 'City is required', maxLength: 100 },
    { name: 'state_code', label: 'State', error: '' },
    { name: 'zip', label: 'Zip', error: 'Zip is required' },
  ] as const;

  /**
   * `events` also reports touched changes, which `valueChanges` would leave out. `switchMap` drops
   * the previous form when the input receives another one.
   */
  private readonly changes = toSignal(
    toObservable(this.form).pipe(switchMap((form) => form.events)),
  );

  constructor() {
    // Marks empty fields when `emptyError$` becomes true, or when a form opens while it is true.
    combineLatest([toObservable(this.form), inject(AddressEditorService).emptyError$])
      .pipe(takeUntilDestroyed())
      .subscribe(([form, isMarked]) => isMarked && form.markAllAsTouched());
  }

  /**
   * An untouched field isn't reported, so a new form opens without errors. A touched field with a
   * blank `zip` gives true until the text makes it valid.
   */
  protected isMissing(name: keyof EmergencyAddress): boolean {
    this.changes(); // Form controls aren't signals. This call updates the view when they change
    const control = this.form().controls[name];
    return control.touched && control.invalid;
  }
}
