/*
 * Passes a newly chosen business number straight on to the webphone state, without checking or
 * changing it.
 */
import { inject, Service } from '@angular/core';
import { WebphoneStateService } from '../state/webphone-state.service';

@Service()
export class WebphoneBusinessNumbersController {
  private readonly webphoneStateService = inject(WebphoneStateService);

  changeBusinessNumber(number: string): void {
    this.webphoneStateService.updateBusinessNumber(number);
  }
}
