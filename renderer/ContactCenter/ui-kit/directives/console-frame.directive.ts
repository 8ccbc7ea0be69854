import { Directive, ElementRef, inject, input } from '@angular/core';
import type { SafeResourceUrl } from '@angular/platform-browser';
import {
  CONSOLE_FRAME_ATTRIBUTE,
  FRAMED_APPLICATION_EVENT,
} from '@core/routing/console-frame.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';

/**
 * Shows a page of the web console. If the user has to log in there first, the login leads to the
 * application, and the page is opened again in its place.
 */
@Directive({
  selector: 'iframe[appConsoleFrame]',
  host: {
    [CONSOLE_FRAME_ATTRIBUTE]: '',
    '[src]': 'src()',
    [`(${FRAMED_APPLICATION_EVENT})`]: 'openAgain()',
  },
})
export class ConsoleFrameDirective {
  private readonly frame = inject<ElementRef<HTMLIFrameElement>>(ElementRef).nativeElement;
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  private openedAgain?: SafeResourceUrl;

  readonly src = input.required<SafeResourceUrl>();

  protected openAgain(): void {
    const isFirstTime = this.openedAgain !== this.src();
    this.openedAgain = this.src();
    if (!isFirstTime) this.toastNotificationsService.openDefaultError();
    // Replaces the application in the history too, where its address holds the token.
    this.frame.contentWindow?.location.replace(isFirstTime ? this.frame.src : 'about:blank');
  }
}
