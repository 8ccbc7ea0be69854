import { Directive, ElementRef, inject, input } from '@angular/core';
import type { SafeResourceUrl } from '@angular/platform-browser';
import {
  CONSOLE_FRAME_ATTRIBUTE,
  FRAMED_APPLICATION_EVENT,
} from '@core/routing/console-frame.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';

/**
 * Shows a page of the web console. If the user has to log in first, the login ends in this application
 * instead of the page. The directive then opens the page again.
 */
@Directive({
  selector: 'iframe[appConsoleFrame]',
  host: {
    [CONSOLE_FRAME_ATTRIBUTE]: '',
    '[src]': 'src()',
    [`(${FRAMED_APPLICATION_EVENT})`]: 'reopenPage()',
  },
})
export class ConsoleFrameDirective {
  private readonly frame = inject<ElementRef<HTMLIFrameElement>>(ElementRef).nativeElement;
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  private reopenedSrc?: SafeResourceUrl;

  readonly src = input.required<SafeResourceUrl>();

  protected reopenPage(): void {
    const isFirstTime = this.reopenedSrc !== this.src();
    this.reopenedSrc = this.src();
    if (!isFirstTime) this.toastNotificationsService.openDefaultError();
    // Unlike a new `src`, this also removes the application from the history, because its address contains
    // the login token.
    this.frame.contentWindow?.location.replace(isFirstTime ? this.frame.src : 'about:blank');
  }
}
