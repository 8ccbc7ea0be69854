import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { WINDOW } from '@core/platform/window';
import { isDigits } from '@core/utils/text-utils.model';
import { fromEvent } from 'rxjs';
import { HubspotChatSettings } from './hubspot-chat-settings';
import {
  type ChatScript,
  chatWidgetOrigins,
  type HubspotChatIdentification,
  listChatScripts,
} from './hubspot-chat.model';

type ChatCommand = 'open' | 'close' | 'remove' | 'load' | 'refresh';
type ChatWidget = Record<ChatCommand, () => void> & { status(): { loaded: boolean } };

declare global {
  interface Window {
    /** Set by the chat's script. */
    HubSpotConversations?: { widget?: ChatWidget };
    /** Read by the chat's script. */
    hsConversationsSettings?: {
      loadImmediately: boolean;
      identificationEmail?: string;
      identificationToken?: string;
    };
    _hsp?: unknown[];
  }
}

/** Controls the support chat, which is a HubSpot widget. */
@Service()
export class HubspotChatController {
  private readonly window = inject(WINDOW);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly hubspotChatSettings = inject(HubspotChatSettings);

  constructor() {
    fromEvent<MessageEvent>(this.window, 'message')
      .pipe(takeUntilDestroyed())
      .subscribe((event) => this.handleMessage(event));
  }

  /** Loads the chat, which stays hidden until it is opened. */
  async init(): Promise<void> {
    const identification = await this.hubspotChatSettings.getSettings();
    const { hubspotPortalId } = await this.configStateQuery.getSupportInfo();
    this.appendChatLoader(hubspotPortalId, identification);
  }

  appendChatLoader(
    portalId: string | undefined,
    identification: HubspotChatIdentification | null,
  ): void {
    this.window.hsConversationsSettings = {
      loadImmediately: false,
      identificationEmail: identification?.email,
      identificationToken: identification?.token,
    };
    // The id becomes part of the scripts' URLs. An id with "/" could load a different script.
    if (!portalId || !isDigits(portalId)) return;
    for (const script of listChatScripts(portalId)) this.appendScript(script);
    this.window._hsp ??= [];
    this.window._hsp.push(['addEnabledFeatureGates', []], ['useV2Wildcard', true]);
  }

  private appendScript({ id, src, attributes }: ChatScript): void {
    const { document } = this.window;
    if (document.getElementById(id)) return;
    const script = document.createElement('script');
    Object.assign(script, { id, src, async: true });
    for (const [name, value] of Object.entries(attributes)) script.setAttribute(name, value);
    document.head.append(script);
  }

  /** Sends a command to the chat widget. Returns false if the widget is not available. */
  command(name: ChatCommand): boolean {
    const widget = this.window.HubSpotConversations?.widget;
    if (!widget) return false;
    if (name === 'open' && !widget.status().loaded) widget.load();
    widget[name]();
    return true;
  }

  /**
   * Removes the chat's launcher button when the user has closed the chat. The next "open" command
   * loads the widget again.
   */
  private handleMessage({ origin, data }: MessageEvent): void {
    if (!chatWidgetOrigins.includes(origin)) return;
    try {
      const message = JSON.parse(data);
      const isWidgetClosed =
        message?.type === 'external-api-event' && message.data?.eventType === 'widgetClosed';
      if (isWidgetClosed) this.command('remove');
    } catch (error) {
      console.error('[HubspotChatController.handleMessage]:', error);
    }
  }
}
