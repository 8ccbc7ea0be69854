import { inject, InjectionToken, Service, type OnDestroy } from '@angular/core';
import { Subject } from 'rxjs';
import { WINDOW } from '../platform/window';
import { parseUrlDomain, readPostMessage, type PostMessage } from './post-message.model';

export type PostMessageConfig = {
  /**
   * Only messages from this origin are accepted. If the string is empty, all messages are ignored.
   */
  targetOrigin: string;
};

export const POSTMESSAGE_CONFIG = new InjectionToken<PostMessageConfig>('postmessage.config', {
  factory: () => {
    const { config } = inject(WINDOW);
    return { targetOrigin: config ? parseUrlDomain(config.webuiBaseUrl) : '' };
  },
});

/** Receives messages from web console pages that are shown in frames. */
@Service()
export class PostMessageReceiverService implements OnDestroy {
  private readonly config = inject(POSTMESSAGE_CONFIG);
  private readonly _subject$ = new Subject<PostMessage>();
  readonly subject$ = this._subject$.asObservable();
  private window?: Window;

  /** Can be called several times, but registers only one listener. */
  initPostmessageSync(window: Window): void {
    this.window = window;
    window.addEventListener('message', this.receive);
  }

  ngOnDestroy(): void {
    this.window?.removeEventListener('message', this.receive);
  }

  private readonly receive = ({ origin, data }: MessageEvent): void => {
    const { targetOrigin } = this.config;
    const isFromConsole = targetOrigin !== '' && origin === targetOrigin;
    const message = isFromConsole ? readPostMessage(data) : null;
    if (message) this._subject$.next(message);
  };
}
