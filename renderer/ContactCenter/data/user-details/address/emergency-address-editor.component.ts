import { Component, inject, input, output } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import {
  type AbstractControl,
  type ControlValueAccessor,
  FormControl,
  NG_VALUE_ACCESSOR,
  NonNullableFormBuilder,
  ReactiveFormsModule,
} from '@angular/forms';
import { MatRadioButton, MatRadioGroup } from '@angular/material/radio';
import { distinctUntilChanged, map, merge, Subject } from 'rxjs';
import type { EmergencyAddressSettings } from '../user-details.model';
import { AddressEditorService } from './address-editor.service';
import {
  copyEmergencyAddress,
  EmergencyCountry,
  emergencyCountryOf,
  emergencyCountryOptions,
  findState,
  isUsOrCanada,
} from './emergency-address.model';
import {
  type EmergencyAddressForm,
  EmergencyAddressFormComponent,
} from './emergency-address-form.component';
import { EmergencyNotificationComponent } from './emergency-notification.component';
import { ErrorValidationNoteComponent } from './error-validation-note.component';

const requireText = ({ value }: AbstractControl<string>) =>
  value.trim() ? null : { required: true };
/** The state must belong to the selected country. Changing the country makes the field invalid. */
const requireState = ({ value, parent }: AbstractControl<string>) =>
  findState(parent?.get('country')?.value, value) ? null : { required: true };

/**
 * A form control for the address that emergency services go to. The parent component must provide
 * `AddressEditorService`.
 */
@Component({
  selector: 'app-emergency-address-editor',
  imports: [
    EmergencyAddressFormComponent,
    EmergencyNotificationComponent,
    ErrorValidationNoteComponent,
    MatRadioButton,
    MatRadioGroup,
    ReactiveFormsModule,
  ],
  templateUrl: './emergency-address-editor.component.html',
  styleUrl: './emergency-address-editor.component.scss',
  providers: [
    { provide: NG_VALUE_ACCESSOR, useExisting: EmergencyAddressEditorComponent, multi: true },
  ],
})
export class EmergencyAddressEditorComponent implements ControlValueAccessor {
  private readonly addressEditorService = inject(AddressEditorService);
  private readonly formBuilder = inject(NonNullableFormBuilder);

  readonly viewType = input<'onboarding' | 'profile'>('onboarding');
  /** Set when the service has refused the address. */
  readonly showErrorNote = input(false);
  /** Emits whether required fields are missing. */
  readonly hasErrors = output<boolean>();

  protected readonly countries = emergencyCountryOptions;
  protected readonly chosenCountry = new FormControl<EmergencyCountry>(EmergencyCountry.US, {
    nonNullable: true,
  });
  protected readonly address: EmergencyAddressForm = this.formBuilder.group({
    country: '',
    house_number: ['', requireText],
    street_name: ['', requireText],
    address_line_2: '',
    city: ['', requireText],
    state_code: ['', requireState],
    zip: ['', requireText],
  });
  private readonly valueWritten$ = new Subject<void>();
  protected readonly hasAddress = toSignal(
    merge(this.chosenCountry.valueChanges, this.valueWritten$).pipe(
      map(() => isUsOrCanada(this.chosenCountry.value)),
    ),
    { initialValue: true },
  );

  private reportChange: (settings: EmergencyAddressSettings) => void = () => undefined;

  constructor() {
    this.chosenCountry.valueChanges.pipe(takeUntilDestroyed()).subscribe((country) => {
      // For other countries, the address is hidden but kept, so that it is still there when the
      // user switches back.
      if (isUsOrCanada(country)) this.copyCountryToAddress(country);
    });
    const changes$ = merge(this.chosenCountry.valueChanges, this.address.valueChanges);
    changes$.pipe(takeUntilDestroyed()).subscribe(() => {
      if (this.viewType() === 'onboarding') this.addressEditorService.clearErrors();
      this.reportChange(this.getSettings());
    });
    changes$
      .pipe(
        map(() => isUsOrCanada(this.chosenCountry.value) && this.address.invalid),
        distinctUntilChanged(),
        takeUntilDestroyed(),
      )
      .subscribe((hasErrors) => this.hasErrors.emit(hasErrors));
  }

  /** Returns whether all required fields are filled in, and marks those that aren't. */
  isAddressValid(): boolean {
    return this.addressEditorService.validateAddress(this.getSettings());
  }

  writeValue(settings: EmergencyAddressSettings | null): void {
    if (!settings) return;
    const country = emergencyCountryOf(settings);
    this.chosenCountry.setValue(country, { emitEvent: false });
    this.address.reset(copyEmergencyAddress(settings.emergency_address), { emitEvent: false });
    this.copyCountryToAddress(country);
    this.valueWritten$.next();
  }

  registerOnChange(reportChange: (settings: EmergencyAddressSettings) => void): void {
    this.reportChange = reportChange;
  }

  registerOnTouched(): void {
    // No form uses the "touched" state of this control.
  }

  private copyCountryToAddress(country: EmergencyCountry): void {
    this.address.controls.country.setValue(country, { emitEvent: false });
    // Checks the state again, because it must belong to the new country.
    this.address.controls.state_code.updateValueAndValidity({ emitEvent: false });
  }

  private getSettings(): EmergencyAddressSettings {
    const isInUsOrCanada = isUsOrCanada(this.chosenCountry.value);
    return {
      non_us_country: !isInUsOrCanada,
      emergency_address: isInUsOrCanada ? this.address.getRawValue() : null,
    };
  }
}
