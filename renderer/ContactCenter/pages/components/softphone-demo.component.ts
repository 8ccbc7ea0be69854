/*
 * Connects the softphone engine to a page of plain controls. On creation the component asks for
 * media permissions and then connects the webphone; after that, calls, the active call, the banner
 * and the live calls arrive as signals made from store queries. Commands such as supervising pass
 * through `run`, which turns a failure into an error toast. The remaining methods derive a name, a
 * state and the possible actions from a call, without keeping state of their own.
 */
import { Component, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormsModule } from '@angular/forms';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { formatPhone } from '@core/utils/phone-utils.model';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import type {
  InteractionDataEvent,
  SessionSupervisionMode,
} from '@core/realtime/interaction-event.model';
import { RealtimeInteractionsQuery } from '@data/live-calls/realtime-interactions.query';
import { getFullUserName } from '@data/users/user-rules.model';
import { InputComponent } from '@ui-kit/inputs/input.component';
import { toCallStatus } from '@webphone/calls/call-interaction.model';
import {
  isCallIdle,
  isConsultativeCall,
  isOutgoingCall,
  wasAnswered,
} from '@webphone/calls/call-rules.model';
import type { WebphoneCall } from '@webphone/calls/webphone-call.model';
import { WebphoneCallQuery } from '@webphone/calls/webphone-call.query';
import { WebphoneError } from '@webphone/state/webphone-error.model';
import { WebphoneCallMethodsController } from '@webphone/controllers/webphone-call-methods.controller';
import { WebphoneCampaignController } from '@webphone/controllers/webphone-campaign.controller';
import { WebphoneController } from '@webphone/controllers/webphone.controller';
import { MediaDevicesController } from '@webphone/devices/media-devices.controller';
import { WebphoneSignalStore } from '@webphone/state/webphone-signal.store';
import { WebphoneStateQuery } from '@webphone/state/webphone-state.query';

/**
 * The `Record` type requires a text for every `WebphoneError` member, so adding a member without a
 * text fails to compile.
 */
const bannerTexts: Record<WebphoneError, string> = {
  [WebphoneError.Connection]: 'The connection is lost',
  [WebphoneError.WebphoneBusy]: 'The line is busy',
  [WebphoneError.NumberUnreachable]: 'The number cannot be reached',
  [WebphoneError.CallToSelf]: 'This is your own number',
  [WebphoneError.NotAllowedMicrophone]: 'The microphone is not allowed',
  [WebphoneError.ManageViewNotAllowed]: 'Managers cannot call from here',
};

/**
 * `command` is the value sent to the engine, and `label` is merely the wording on the page, so
 * labels can be changed freely.
 */
const supervisionModes: { command: SessionSupervisionMode; label: string }[] = [
  { command: 'Spy', label: 'Listen' },
  { command: 'Whisper', label: 'Coach' },
  { command: 'BargeIn', label: 'Barge in' },
  { command: 'Intercept', label: 'Take over' },
];

/** Everything that the softphone's engine can do, on plain buttons. It needs a login. */
@Component({
  selector: 'app-softphone-demo',
  imports: [FormsModule, InputComponent, PhonePipe],
  templateUrl: './softphone-demo.component.html',
  styleUrl: './softphone-demo.component.scss',
})
export class SoftphoneDemoComponent {
  private readonly toast = inject(ToastNotificationsService);
  protected readonly methods = inject(WebphoneCallMethodsController);
  protected readonly campaigns = inject(WebphoneCampaignController);
  protected readonly line = inject(WebphoneSignalStore);
  /**
   * The empty initial list lets the template loop over calls before the query has emitted.
   * `toSignal` needs an injection context, which field initializers have, and it ends the
   * subscription when the component is destroyed.
   */
  protected readonly calls = toSignal(inject(WebphoneCallQuery).selectAll(), { initialValue: [] });
  /**
   * Has no initial value, so it reads undefined until the query emits.
   */
  protected readonly activeId = toSignal(inject(WebphoneCallQuery).selectActiveId());
  protected readonly banner = toSignal(inject(WebphoneStateQuery).select('customError'));
  protected readonly liveCalls = toSignal(
    inject(RealtimeInteractionsQuery).connectedCallsWithoutInternal$,
    { initialValue: [] },
  );
  protected readonly supervisionModes = supervisionModes;
  protected readonly number = signal('');
  protected readonly bannerTexts = bannerTexts;

  constructor() {
    // Both controllers are fetched here and not inside the callback, because `inject` throws after
    // an `await`, when the injection context is gone.
    const mediaDevicesController = inject(MediaDevicesController);
    const webphoneController = inject(WebphoneController);
    // A constructor cannot wait, so the promise is dropped on purpose. `run` catches a failure of
    // either step, which keeps it from becoming an unhandled rejection.
    void this.run(async () => {
      // Permissions come first: if this call rejects, `connect` is not reached and the reason
      // appears as a toast.
      await mediaDevicesController.getPermissions();
      await webphoneController.connect({ register: true, sync: true });
    });
  }

  /** Refusals are errors; here they are simply shown. */
  protected async run(action: () => unknown): Promise<void> {
    try {
      // Awaiting inside the `try` catches both a direct throw and a rejected promise. The returned
      // promise then resolves even after a failure, so callers cannot tell from it whether the
      // action succeeded.
      await action();
    } catch (error) {
      // An `Error` with a message shows that message. One with an empty message falls back to its
      // string form, such as 'Error', and a thrown string 'busy' is shown as it is.
      this.toast.openError(error instanceof Error && error.message ? error.message : String(error));
    }
  }

  protected supervise(
    { requestGuid, interaction }: InteractionDataEvent,
    command: SessionSupervisionMode,
  ): Promise<void> {
    const telNodeId = interaction?.telNodeId ?? '';
    return this.run(() => this.methods.superviseCall({ guid: requestGuid, command, telNodeId }));
  }

  protected nameOf({ parties, target }: WebphoneCall): string {
    // For each party the first non-empty value wins: the user's full name, then the display name,
    // then the formatted number.
    const names = parties.map(
      ({ user, displayName, number }) =>
        getFullUserName(user) || displayName || formatPhone(number),
    );
    // Two parties give 'Ann, Ben'. Without parties the joined text is empty, so the target's
    // number names the call instead.
    return names.join(', ') || `Supervision from ${target.number}`;
  }

  protected stateOf(call: WebphoneCall): string {
    // Idle is tested first, so a call in wrap-up gets its own label and not the one from
    // `toCallStatus`.
    return isCallIdle(call) ? 'Wrap-up' : toCallStatus(call);
  }

  protected mayAnswer(call: WebphoneCall): boolean {
    // The three conditions must hold together: the call is incoming, has not been answered and is
    // not idle.
    return !isOutgoingCall(call) && !wasAnswered(call) && !isCallIdle(call);
  }

  /**
   * Templates can reach only members of the class, so the imported functions are exposed as
   * fields.
   */
  protected readonly isIdle = isCallIdle;
  protected readonly isConsultation = isConsultativeCall;
}
