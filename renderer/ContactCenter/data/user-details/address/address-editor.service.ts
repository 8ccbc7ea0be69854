import { Service } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import type { EmergencyAddressSettings } from '../user-details.model';
import { checkAddressFields } from './emergency-address.model';

/**
 * Checks whether an address is complete, and makes the address editors mark missing fields. Every
 * page with an address editor must provide this service.
 */
@Service({ autoProvided: false })
export class AddressEditorService {
  private readonly _emptyError$ = new BehaviorSubject(false);
  /** True while the editors should mark empty fields. */
  readonly emptyError$ = this._emptyError$.asObservable();

  validateAddress(settings: EmergencyAddressSettings, { markErrors = true } = {}): boolean {
    if (settings.non_us_country) return true;
    const { empty, notFull } = checkAddressFields(settings.emergency_address);
    const isValid = !empty && !notFull;
    if (!isValid && markErrors) this.registerError();
    return isValid;
  }

  registerError(): void {
    this._emptyError$.next(true);
  }

  clearErrors(): void {
    this._emptyError$.next(false);
  }
}
