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
/** A state of the other country, left from before the country was changed, counts as missing. */
const requireState = ({ value, parent }: AbstractControl<string>) =>
  findState(parent?.get('country')?.value, value) ? null : { required: true };

/**
 * The form control for the address to which emergency services come. The host provides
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
  /** Emits after changes whether something is missing. */
  readonly hasErrors = output<boolean>();

  protected readonly countries = emergencyCountryOptions;
  protected readonly country = new FormControl<EmergencyCountry>(EmergencyCountry.US, {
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
  private readonly written$ = new Subject<void>();
  protected readonly hasAddress = toSignal(
    merge(this.country.valueChanges, this.written$).pipe(
      map(() => isUsOrCanada(this.country.value)),
    ),
    { initialValue: true },
  );

  private report: (settings: EmergencyAddressSettings) => void = () => undefined;

  constructor() {
    this.country.valueChanges.pipe(takeUntilDestroyed()).subscribe((country) => {
      // Another country keeps the address, in case the user comes back to it.
      if (isUsOrCanada(country)) this.setAddressCountry(country);
    });
    const changes$ = merge(this.country.valueChanges, this.address.valueChanges);
    changes$.pipe(takeUntilDestroyed()).subscribe(() => {
      if (this.viewType() === 'onboarding') this.addressEditorService.clearErrors();
      this.report(this.getSettings());
    });
    changes$
      .pipe(
        map(() => isUsOrCanada(this.country.value) && this.address.invalid),
        distinctUntilChanged(),
        takeUntilDestroyed(),
      )
      .subscribe((hasErrors) => this.hasErrors.emit(hasErrors));
  }

  /** Marks what is missing. */
  isAddressValid(): boolean {
    return this.addressEditorService.validateAddress(this.getSettings());
  }

  writeValue(settings: EmergencyAddressSettings | null): void {
    if (!settings) return;
    const country = emergencyCountryOf(settings);
    this.country.setValue(country, { emitEvent: false });
    this.address.reset(copyEmergencyAddress(settings.emergency_address), { emitEvent: false });
    this.setAddressCountry(country);
    this.written$.next();
  }

  registerOnChange(report: (settings: EmergencyAddressSettings) => void): void {
    this.report = report;
  }

  registerOnTouched(): void {
    // Hosts look at changes only.
  }

  private setAddressCountry(country: EmergencyCountry): void {
    this.address.controls.country.setValue(country, { emitEvent: false });
    this.address.controls.state_code.updateValueAndValidity({ emitEvent: false });
  }

  private getSettings(): EmergencyAddressSettings {
    const isInUsOrCanada = isUsOrCanada(this.country.value);
    return {
      non_us_country: !isInUsOrCanada,
      emergency_address: isInUsOrCanada ? this.address.getRawValue() : null,
    };
  }
}
