import { Component } from '@angular/core';
import { CountBadgeComponent } from '@ui-kit/badges/count-badge.component';

@Component({
  selector: 'app-counter-demo',
  imports: [CountBadgeComponent],
  template: `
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
    .badges {
      display: flex;
      flex-direction: column;
      align-items: flex-start;
      gap: 8px;
    }
  `,
})
export class CounterDemoComponent {}
