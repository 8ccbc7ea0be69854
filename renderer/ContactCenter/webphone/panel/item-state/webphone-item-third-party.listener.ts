/*
 * Subscribes to the controller's messages on creation and turns each one into calls to the card's
 * state service, until the card's injector is destroyed.
 */
import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { WebphoneThirdMethodsController } from '../../controllers/webphone-third-methods.controller';
import { WebphoneItemStateService } from './webphone-item-state.service';

/** Carries out the requests that pages send through `WebphoneThirdMethodsController`. */
@Service({ autoProvided: false })
export class WebphoneItemThirdPartyListener {
  private readonly webphoneItemService = inject(WebphoneItemStateService);

  constructor() {
    inject(WebphoneThirdMethodsController)
      .message$.pipe(takeUntilDestroyed())
      .subscribe((message) => {
        // Each event other than 'expand' collapses the card.
        if (message.event === 'expand') this.expand(message.data.number);
        else this.webphoneItemService.updateState('small');
      });
  }

  private expand(number: string): void {
    this.webphoneItemService.updateSettingsState('hidden'); // The settings would hide the dial pad
    // This expands the card as well.
    this.webphoneItemService.updateDialpadState('large');
    // An empty number leaves the text that the user has typed.
    if (number) this.webphoneItemService.updatePhoneNumber(number);
  }
}
