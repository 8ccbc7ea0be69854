/*
 * Shows a fixed notice about emergency addresses and offers two ways to learn more: a link to an
 * article and a button that opens the support chat. It has no inputs or outputs, so a parent only
 * has to place it. The link's address comes from the window configuration, and a click on the
 * button goes through `openChat` to the chat controller.
 */
import { Component, inject } from '@angular/core';
import { WINDOW_CONFIG } from '@core/platform/window';
import { HubspotChatController } from '@core/support-chat/hubspot-chat.controller';
import { IconExternalLinkComponent, IconInfoComponent } from '@ui-kit/icons/icons.component';

/** Explains why an emergency address is needed. */
@Component({
  selector: 'app-emergency-notification',
  imports: [IconExternalLinkComponent, IconInfoComponent],
  template: `
    <app-icon-info class="icon--24px" />
    <div>
      <p>
        If you are in the US or Canada, please confirm your Emergency Address. It ensures emergency
        response teams can locate you in case you call 911 for urgent assistance.
      </p>
      <p>
        The registered Location for Emergency Calls MUST be the physical address where the user is
        located. Ensure to update this address whenever you change your physical location.
      </p>
      <footer>
        <a target="_blank" rel="noopener" [href]="articleUrl">
          Learn more about your safety
          <app-icon-external-link class="icon--16px" />
        </a>
        <button type="button" class="link" (click)="openChat()">Chat with Support team</button>
      </footer>
    </div>
  `,
  styles: `
    :host {
      display: flex;
      gap: var(--space-m);
      padding: var(--space-l);
      border-radius: var(--radius-m);
      background: var(--tint-hover);
    }
    app-icon-info {
      flex-shrink: 0;
    }
    div {
      display: flex;
      flex-direction: column;
      gap: var(--space-s);
    }
    footer {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-s) var(--space-xl);
    }
    a {
      display: inline-flex;
      align-items: center;
      gap: var(--space-xs);
    }
    .link {
      text-decoration: underline 1px var(--border-strong);
      text-underline-offset: 3px;
    }
  `,
})
export class EmergencyNotificationComponent {
  private readonly hubspotChatController = inject(HubspotChatController);
  /**
   * Read once when the component is created, so replacing the configuration value later would not
   * change the link.
   */
  protected readonly articleUrl = inject(WINDOW_CONFIG).article911Url;

  /**
   * The button has the type "button", so a click does not submit a form around the notice. The
   * result of the command is ignored.
   */
  protected openChat(): void {
    this.hubspotChatController.command('open');
  }
}
