/*
 * Turns a list of dispositions into radio buttons and emits the id of the one the user picks.
 */
import { Component, input, output } from '@angular/core';
import { MatRadioButton, MatRadioGroup } from '@angular/material/radio';
import type { Disposition } from '@data/dispositions/disposition.model';

/**
 * Lets the agent choose one outcome. It stores nothing itself: the parent passes in the selected
 * id and handles the change.
 */
@Component({
  selector: 'app-webphone-campaign-call-outcome',
  imports: [MatRadioButton, MatRadioGroup],
  template: `
    <mat-radio-group
      aria-label="Call outcome"
      [value]="dispositionId()"
      (change)="dispositionIdChange.emit($event.value)"
    >
      @for (disposition of dispositions(); track disposition.id) {
        <mat-radio-button [value]="disposition.id">{{ disposition.name }}</mat-radio-button>
      }
    </mat-radio-group>
  `,
  styles: `
    mat-radio-group {
      display: flex;
      flex-direction: column;
      gap: 4px;
    }
    mat-radio-button {
      overflow-wrap: anywhere;
    }
  `,
})
export class WebphoneCampaignCallOutcomeComponent {
  /**
   * Null or undefined leaves all radio buttons unselected.
   */
  readonly dispositionId = input<string | null>();
  readonly dispositions = input.required<readonly Disposition[]>();
  /**
   * Emits only when the user picks an option, not when the parent sets dispositionId.
   */
  readonly dispositionIdChange = output<string>();
}
