/*
 * Lays out three information menus and a campaign badge in one grid. The first menu has a button
 * but no footer, the second takes the classic appearance and a footer, and the third has neither
 * body nor button.
 */
import { Component } from '@angular/core';
import { CampaignBadgeComponent } from '@ui-kit/badges/campaign-badge.component';
import { InformationMenuComponent } from '@ui-kit/information-menu/information-menu.component';
import { fillerSentence } from './filler';

@Component({
  selector: 'app-information-states-demo',
  imports: [CampaignBadgeComponent, InformationMenuComponent],
  template: `
    <h2>Information menus and the campaign badge</h2>
    <div class="demo-panel light">
      <app-information-menu header="Messaging is not available" button="Contact support">
        {{ text }}
      </app-information-menu>
      <app-information-menu appearance="classic" header="Campaign">
        {{ text }}
        <span footer>Since yesterday</span>
      </app-information-menu>
      <app-information-menu header="A header alone" />
      <app-campaign-badge />
    </div>
  `,
  styles: `
    .demo-panel {
      display: grid;
      grid-template-columns: repeat(3, minmax(0, 320px)) auto;
      gap: 24px;
      align-items: start;
      background: var(--surface-sunken);
    }
  `,
})
export class InformationStatesDemoComponent {
  /**
   * Angular resolves template names against the component instance, so the imported constant has
   * to be exposed as a member.
   */
  protected readonly text = fillerSentence;
}
