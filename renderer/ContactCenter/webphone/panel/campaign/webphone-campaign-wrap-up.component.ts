/*
 * Combines the choice of an outcome with a checkbox for the Do not call list. The form keeps no
 * values: they come in as inputs, and changes leave as events, so the parent has to store them and
 * pass them back.
 */
import { Component, input, output } from '@angular/core';
import { MatCheckbox } from '@angular/material/checkbox';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import type { Disposition } from '@data/dispositions/disposition.model';
import { WebphoneCampaignCallOutcomeComponent } from './webphone-campaign-call-outcome.component';

/**
 * Form for the wrap-up of a campaign call. The agent chooses the outcome and whether the client may
 * be called again.
 */
@Component({
  selector: 'app-webphone-campaign-wrap-up',
  imports: [MatCheckbox, PhonePipe, WebphoneCampaignCallOutcomeComponent],
  template: `
    @if (dispositions().length) {
      <h3>Select call outcome</h3>
      <app-webphone-campaign-call-outcome
        [dispositionId]="dispositionId()"
        [dispositions]="dispositions()"
        (dispositionIdChange)="dispositionIdChange.emit($event)"
      />
    }
    <section>
      @if (number(); as number) {
        <p>{{ number | phone }}</p>
      }
      <mat-checkbox [checked]="doNotCall()" (change)="doNotCallChange.emit($event.checked)"
        >Add the number to Do not call list</mat-checkbox
      >
    </section>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: 16px;
    }
    app-webphone-campaign-call-outcome + section {
      padding-top: 16px;
      border-top: 1px solid var(--border);
    }
    p {
      margin-bottom: 4px;
      font: var(--text-body-strong);
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class WebphoneCampaignWrapUpComponent {
  readonly dispositionId = input<string | null>();
  /**
   * An empty list removes the heading and the radio buttons, and leaves just the checkbox section.
   */
  readonly dispositions = input.required<readonly Disposition[]>();
  /**
   * Without a number, its line is left out but the checkbox stays.
   */
  readonly number = input<string | null>();
  readonly doNotCall = input.required<boolean>();
  /**
   * Passes on the id from the outcome component unchanged.
   */
  readonly dispositionIdChange = output<string>();
  /**
   * Emits the new state of the checkbox, so false means that the tick was removed.
   */
  readonly doNotCallChange = output<boolean>();
}
