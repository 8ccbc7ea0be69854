import { inject, Service } from '@angular/core';
import { WINDOW, WINDOW_CONFIG } from '@core/platform/window';
import { type InlineManualSettings, InlineManualService } from './inline-manual.service';

type Command = [name: 'boot', settings: InlineManualSettings];
type CommandQueue = { (...command: Command): void; q?: Command[] };

declare global {
  interface Window {
    /**
     * Queues commands until the walkthrough player has loaded. The player then replaces this queue.
     */
    InlineManual?: CommandQueue;
    inlineManualOptions?: { language: string };
    inlineManualTracking?: InlineManualSettings;
    inline_manual_player?: { activateTopic(id: string): void };
  }
}

function createCommandQueue(): CommandQueue {
  const queue: CommandQueue = (...command) => {
    queue.q ??= [];
    queue.q.push(command);
  };
  return queue;
}

const loaderAddress = 'https://content.inlinemanual.com/inm/loader/';

/** Shows guides on the page. Both the guides and their player come from an external service. */
@Service()
export class InlineManualController {
  private readonly window = inject(WINDOW);
  private readonly config = inject(WINDOW_CONFIG).inlineManual;
  private readonly inlineManualService = inject(InlineManualService);

  readonly hasInlineManual = !!this.config;
  readonly topics: Readonly<Record<string, string>> = this.config?.topics ?? {};

  /** Loads the player for the guides. Returns false if no player is configured. */
  async init(): Promise<boolean> {
    const playerId = await this.inlineManualService.getPlayerId();
    if (!playerId) return false;
    this.window.inlineManualOptions = await this.inlineManualService.getOptions();
    this.window.inlineManualTracking = await this.inlineManualService.getSettings();
    this.window.InlineManual ??= createCommandQueue();
    await this.boot();
    this.addPlayerScript(playerId);
    return true;
  }

  private addPlayerScript(playerId: string): void {
    const script = this.window.document.createElement('script');
    script.async = true;
    script.src = `${loaderAddress}${encodeURIComponent(playerId)}.js`;
    this.window.document.head.append(script);
  }

  async boot(): Promise<boolean> {
    const settings = await this.inlineManualService.getSettings();
    this.window.InlineManual?.('boot', settings);
    return !!this.window.InlineManual;
  }

  /** Returns false if the player isn't loaded. */
  activateTopic(id: string): boolean {
    this.window.inline_manual_player?.activateTopic(id);
    return !!this.window.inline_manual_player;
  }
}
