/*
 * Shows the onboarding hint in four places: beside a 16px and a 24px menu entry, and in a top menu
 * item, normal and selected. All four take the same text and differ in their colour class, and the
 * first also in its size class.
 */
import { Component } from '@angular/core';
import { IconSearchComponent } from '@ui-kit/icons/icons.component';
import { OnboardingComponent } from '@ui-kit/onboarding/onboarding.component';

/**
 * The row classes have equal specificity, so their order in the styles decides. An element with
 * row and item gets 165px by 72px, not 180px by 36px, only because .item comes after .row. For the
 * same reason .selected must follow .item to replace its colours.
 */
@Component({
  selector: 'app-onboarding-demo',
  imports: [IconSearchComponent, OnboardingComponent],
  template: `
    <h2>Onboarding component</h2>
    <h3>Menu 16</h3>
    <div class="row small">
      <app-icon-search class="icon--16px" />Search
      <app-onboarding class="size-16 color-menu" [text]="text" />
    </div>
    <h3>Menu 24</h3>
    <div class="row">
      <app-icon-search class="icon--24px" />Search
      <app-onboarding class="color-menu" [text]="text" />
    </div>
    <h3>Top menu</h3>
    <div class="row item">Power dialer <app-onboarding class="color-dark" [text]="text" /></div>
    <h3>Top menu selected</h3>
    <div class="row item selected">
      Power dialer <app-onboarding class="color-accent" [text]="text" />
    </div>
  `,
  styles: `
    .row {
      display: flex;
      gap: 8px;
      align-items: center;
      width: 180px;
      height: 36px;
      padding: 0 8px;
      border: 1px solid var(--border);
      border-radius: 8px;
    }
    .small {
      width: 150px;
      height: 40px;
    }
    .item {
      justify-content: center;
      width: 165px;
      height: 72px;
      border: 0;
      border-radius: 0;
      color: var(--color-primary-100);
      background: var(--color-primary-220);
    }
    .selected {
      color: var(--color-primary-220);
      background: var(--color-accent-120);
    }
  `,
})
export class OnboardingDemoComponent {
  protected readonly text = 'Now you can search for contacts more quickly and efficiently';
}
