import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type {
  InteractionDataEvent,
  SessionSupervisionMode,
} from '@core/realtime/interaction-event.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { RealtimeInteractionsQuery } from '@data/live-calls/realtime-interactions.query';
import { WebphoneCallMethodsController } from '@webphone/controllers/webphone-call-methods.controller';
import { WebphoneComponent } from '@webphone/panel/webphone.component';

/** The company's calls beside the softphone, which can supervise them. It needs a login. */
@Component({
  selector: 'app-live-calls-demo',
  imports: [PhonePipe, WebphoneComponent],
  template: `
    <main>
      <h1>Calls of the company</h1>
      @for (call of liveCalls(); track call.requestGuid) {
        <section>
          <strong>{{ call.interaction?.clientAddress ?? '' | phone }}</strong>
          @for (mode of modes; track mode.command) {
            <button type="button" class="secondary" (click)="supervise(call, mode.command)">
              {{ mode.label }}
            </button>
          }
        </section>
      } @empty {
        <p>Nobody is talking with a client.</p>
      }
    </main>
    <app-webphone />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 9fr) minmax(0, 3fr);
      grid-template-rows: minmax(0, 1fr);
      gap: var(--space-xl);
      height: 100%;
      padding: var(--space-l) var(--app-horizontal-padding);
    }
    main {
      display: grid;
      align-content: start;
      gap: var(--space-m);
      overflow-y: auto;
      padding: var(--space-xl);
      border-radius: var(--radius-l);
      background: var(--surface);
    }
    section {
      display: flex;
      align-items: center;
      gap: var(--space-m);
    }
    strong {
      width: 140px;
    }
  `,
})
export class LiveCallsDemoComponent {
  private readonly toast = inject(ToastNotificationsService);
  private readonly webphoneCallMethodsController = inject(WebphoneCallMethodsController);
  protected readonly liveCalls = toSignal(
    inject(RealtimeInteractionsQuery).connectedCallsWithoutInternal$,
    { initialValue: [] },
  );
  protected readonly modes: readonly { command: SessionSupervisionMode; label: string }[] = [
    { command: 'Spy', label: 'Listen' },
    { command: 'Whisper', label: 'Coach' },
    { command: 'BargeIn', label: 'Barge' },
    { command: 'Intercept', label: 'Intercept' },
  ];

  protected async supervise(
    { requestGuid, interaction }: InteractionDataEvent,
    command: SessionSupervisionMode,
  ): Promise<void> {
    const telNodeId = interaction?.telNodeId ?? '';
    const request = { guid: requestGuid, command, telNodeId };
    await this.webphoneCallMethodsController.superviseCall(request).catch((error: unknown) => {
      this.toast.openError(error instanceof Error ? error.message : String(error));
    });
  }
}
