/*
 * Shows the emergency address editor empty, filled in with an error note, for a user abroad, and
 * in its profile view. Values are bound one way, so edits don't change the fields of this class.
 * The providers replace the window configuration and the support chat with small stubs, while the
 * four editors share one address service.
 */
import { Component } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { WINDOW_CONFIG } from '@core/platform/window';
import { HubspotChatController } from '@core/support-chat/hubspot-chat.controller';
import { AddressEditorService } from '@data/user-details/address/address-editor.service';
import { EmergencyAddressEditorComponent } from '@data/user-details/address/emergency-address-editor.component';
import type { EmergencyAddressSettings } from '@data/user-details/user-details.model';

/**
 * The button calls isAddressValid on the first editor through its #empty reference and drops the
 * result; it is there for the marks the check leaves on the fields. The reference must stay
 * outside any loop or condition, or the button could no longer reach it.
 */
@Component({
  selector: 'app-emergency-address-demo',
  imports: [EmergencyAddressEditorComponent, FormsModule],
  template: `
    <h2>Emergency address</h2>
    <div class="examples">
      <app-emergency-address-editor #empty class="demo-panel light" [ngModel]="none" />
      <app-emergency-address-editor
        class="demo-panel light"
        [showErrorNote]="true"
        [ngModel]="address"
      />
      <app-emergency-address-editor class="demo-panel light" [ngModel]="abroad" />
    </div>
    <app-emergency-address-editor class="demo-panel light" viewType="profile" [ngModel]="address" />
    <button type="button" class="secondary" (click)="empty.isAddressValid()">
      Mark what is missing
    </button>
  `,
  styles: `
    .examples {
      display: grid;
      grid-template-columns: repeat(3, minmax(0, 1fr));
      gap: 16px;
      margin-bottom: 16px;

      > * {
        margin: 0;
      }
    }
    app-emergency-address-editor {
      flex-flow: column;
      align-items: stretch;
    }
    button {
      margin-top: 16px;
    }
  `,
  providers: [
    AddressEditorService,
    { provide: WINDOW_CONFIG, useValue: { article911Url: '#/components/kit' } },
    { provide: HubspotChatController, useValue: { command: () => false } },
  ],
})
export class EmergencyAddressDemoComponent {
  protected readonly none: EmergencyAddressSettings = {
    non_us_country: false,
    emergency_address: null,
  };
  /**
   * Bound to two editors, the one with the error note and the profile view, so they can be
   * compared on equal data.
   */
  protected readonly address: EmergencyAddressSettings = {
    non_us_country: false,
    emergency_address: {
      house_number: '12',
      street_name: 'Elm Street',
      address_line_2: 'Suite 4',
      city: 'Austin',
      state_code: 'TX',
      zip: '78701',
      country: 'US',
    },
  };
  /**
   * Differs from none just in the country flag, which isolates the effect of that flag.
   */
  protected readonly abroad: EmergencyAddressSettings = {
    non_us_country: true,
    emergency_address: null,
  };
}
