/*
 * Writes a custom error to the shared softphone state and clears it by writing null. It keeps no
 * copy, so the state service is the only holder.
 */
import { inject, Service } from '@angular/core';
import type { WebphoneCustomError } from '../state/webphone-error.model';
import { WebphoneStateService } from '../state/webphone-state.service';

/** Shows and hides the softphone's error banner. */
@Service()
export class WebphoneErrorController {
  private readonly webphoneStateService = inject(WebphoneStateService);

  error(customError: WebphoneCustomError): void {
    this.webphoneStateService.updateCustomError(customError);
  }

  resetError(): void {
    this.webphoneStateService.updateCustomError(null);
  }
}
