/*
 * Shows counters and count badges in their variants. Each editable counter makes a round trip: the
 * signal feeds its count, and countChange writes the new number back to the signal.
 */
import { Component, signal } from '@angular/core';
import { CountBadgeComponent } from '@ui-kit/badges/count-badge.component';
import { CounterComponent } from '@ui-kit/counter/counter.component';

/**
 * The disabled counter has a fixed count of 3 and no handler. The badges come with a current
 * number alone or with a total, including 0 of 10.
 */
@Component({
  selector: 'app-counter-demo',
  imports: [CountBadgeComponent, CounterComponent],
  template: `
    <h2>Counter</h2>
    <h3>Base</h3>
    <app-counter [count]="count()" (countChange)="count.set($event)" />
    <h3>Limited</h3>
    <app-counter
      [minCount]="1"
      [maxCount]="5"
      [count]="limitedCount()"
      (countChange)="limitedCount.set($event)"
    />
    <h3>Disabled</h3>
    <app-counter disabled [count]="3" />
    <h2>Counter Badge</h2>
    <div class="badges">
      <app-count-badge size="small" color="light" [current]="44" />
      <app-count-badge size="small" color="dark" [current]="5" />
      <app-count-badge size="small" color="accent" [current]="5" />
      <app-count-badge size="large" color="accent" [current]="5" [total]="10" />
      <app-count-badge size="large" color="dark" [current]="5" [total]="10" />
      <app-count-badge size="large" color="light" [current]="5" [total]="10" />
      <app-count-badge size="large" color="light" [current]="0" [total]="10" />
    </div>
  `,
  styles: `
    h2:not(:first-child) {
      margin-top: 24px;
    }
    .badges {
      display: flex;
      flex-direction: column;
      align-items: flex-start;
      gap: 8px;
    }
  `,
})
export class CounterDemoComponent {
  /**
   * Has a signal of its own, so that the two editable counters don't move together.
   */
  protected readonly count = signal(1);
  /**
   * Starts at 1, the lower limit in the template, and must stay within 1 to 5.
   */
  protected readonly limitedCount = signal(1);
}
