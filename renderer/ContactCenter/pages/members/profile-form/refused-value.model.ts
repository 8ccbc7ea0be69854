import type { AbstractControl, ValidationErrors } from '@angular/forms';

/** Rejects a value that the service has refused, until the user types another one. */
export class RefusedValue {
  private refused: { value: string; kind: string } | null = null;

  refuse(value: string, kind: string): void {
    this.refused = { value, kind };
  }

  readonly validate = ({ value }: Pick<AbstractControl, 'value'>): ValidationErrors | null => {
    if (value !== this.refused?.value) this.refused = null;
    return this.refused && { [this.refused.kind]: true };
  };
}
