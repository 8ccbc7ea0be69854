/*
 * Connects the stream of the visible toast to the rendered element, the toast's timer and the
 * position on the page. The template renders the toast through a signal, while the constructor
 * subscribes to the same stream for the timers and derives a stream of ids for the positioning.
 * How a toast ends, by a click or by its timer, is handed to the service, so this component keeps
 * no list of its own.
 */
import { Component, computed, ElementRef, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { distinctUntilChanged, map } from 'rxjs';
import { ToastAutoDeleteService } from '@core/toasts/toast-auto-delete.service';
import { closesByItself, type ToastItem } from '@core/toasts/toast.model';
import { ToastNotificationsQuery } from '@core/toasts/toast-notifications.query';
import { pairwiseWithStart } from '@core/utils/stream-operators.model';
import { riseAboveTypedField } from './rise-above-typed-field';
import { ToastNotificationComponent } from './toast-notification.component';

/**
 * Shows one toast at a time. When another toast covers a toast, the covered toast's timer is
 * cancelled. The timer starts from the beginning when the toast reappears.
 */
@Component({
  selector: 'app-toast-notifications-container',
  imports: [ToastNotificationComponent],
  template: `
    @for (toast of toasts(); track toast.id) {
      <app-toast-notification
        animate.enter="fade-in"
        animate.leave="fade-out"
        [item]="toast"
        (hide)="toastAutoDeleteService.hide(toast.id, $event)"
      />
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr); /* Otherwise a long text would widen the column */
      justify-items: start;
    }
    /* All toasts share one grid cell, so that the next toast covers the one that is fading out. */
    app-toast-notification {
      grid-area: 1 / 1;
      align-self: end;
    }
  `,
})
export class ToastNotificationsContainerComponent {
  protected readonly toastAutoDeleteService = inject(ToastAutoDeleteService);
  private readonly visibleToast$ = inject(ToastNotificationsQuery).visibleToast$;
  private readonly visibleToast = toSignal(this.visibleToast$);
  /**
   * Contains at most one toast. With `@for`, each toast has its own element, so that the previous
   * toast can fade out.
   */
  protected readonly toasts = computed(() => {
    const toast = this.visibleToast();
    return toast ? [toast] : [];
  });

  constructor() {
    // The start value takes the place of a toast before the first one, so that nothing is
    // cancelled at the beginning. Ids aren't compared here: if the stream emits the same toast
    // again, its timer is cancelled and started anew.
    this.visibleToast$
      .pipe(pairwiseWithStart(undefined), takeUntilDestroyed())
      .subscribe(([previousToast, toast]) => {
        if (previousToast) this.toastAutoDeleteService.cancelTimer(previousToast.id);
        if (toast) this.startTimer(toast);
      });
    // A new object with the same id isn't a new toast for the positioning, so the focused field
    // isn't looked up again. An undefined id means that no toast is visible, which ends the
    // tracking of the field.
    const visibleToastId$ = this.visibleToast$.pipe(
      map((toast) => toast?.id),
      distinctUntilChanged(),
    );
    // Has to be called in the constructor, because `inject` and the `takeUntilDestroyed` inside
    // the function both need an injection context.
    riseAboveTypedField(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement, visibleToastId$);
  }

  private startTimer(toast: ToastItem): void {
    // A toast that closes by itself reports that its action wasn't used. Any other toast stays
    // open and is only marked as seen, unless that has already happened.
    if (closesByItself(toast)) {
      this.toastAutoDeleteService.setAutoDelete(toast.id, { useActionHandler: false });
    } else if (!toast.hasBeenSeen) {
      this.toastAutoDeleteService.markSeenLater(toast.id);
    }
  }
}
