import { Component, signal } from '@angular/core';
import { CampaignBadgeComponent } from '@ui-kit/badges/campaign-badge.component';
import { InformationMenuComponent } from '@ui-kit/information-menu/information-menu.component';
import type { OptionsMenuOption } from '@ui-kit/menus/options-menu.component';
import { WidgetComponent } from '@ui-kit/widget/widget.component';
import { fillerSentence } from './filler';

@Component({
  selector: 'app-widget-demo',
  imports: [CampaignBadgeComponent, InformationMenuComponent, WidgetComponent],
  template: `
    <h2>Widget frame and information menu</h2>
    <div class="demo-panel light">
      <app-widget closable [options]="options" [blurred]="isBlurred()">
        <h4>With a menu <app-campaign-badge /></h4>
        <p>{{ text }}</p>
        <button type="button" class="secondary" (click)="isBlurred.set(true)">Step back</button>
      </app-widget>
      <app-widget blurred bottom (switchClick)="isBlurred.set(false)">
        <h4>Behind another card</h4>
        <p>{{ text }}</p>
      </app-widget>
      <app-widget empty placeholderTitle="Nobody is selected" [placeholderDescription]="text" />
    </div>
    <div class="demo-panel light menus">
      <app-information-menu header="Messaging is not available" button="Contact support">
        {{ text }}
      </app-information-menu>
      <app-information-menu appearance="classic" header="Campaign">
        {{ text }}
        <span footer>Since yesterday</span>
      </app-information-menu>
      <app-information-menu header="A header alone" />
    </div>
  `,
  styles: `
    .demo-panel {
      display: grid;
      grid-template-columns: repeat(3, minmax(0, 320px));
      gap: 24px;
      background: var(--surface-sunken);
    }
    app-widget {
      height: 200px;
    }
    .menus {
      align-items: start;
    }
  `,
})
export class WidgetDemoComponent {
  protected readonly isBlurred = signal(false);
  protected readonly text = fillerSentence;
  protected readonly options: OptionsMenuOption[] = [{ label: 'Rename', action: () => undefined }];
}
