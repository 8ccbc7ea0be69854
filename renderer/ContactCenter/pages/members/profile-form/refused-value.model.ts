import type { AbstractControl, ValidationErrors } from '@angular/forms';

/** Rejects a value that the backend has refused, until the user changes the value. */
export class RefusedValue {
  private refused: { value: string; errorKey: string } | null = null;

  refuse(value: string, errorKey: string): void {
    this.refused = { value, errorKey };
  }

  readonly validate = ({ value }: Pick<AbstractControl, 'value'>): ValidationErrors | null => {
    if (value !== this.refused?.value) this.refused = null;
    return this.refused && { [this.refused.errorKey]: true };
  };
}
