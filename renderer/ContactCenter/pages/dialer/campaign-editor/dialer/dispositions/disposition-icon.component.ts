/*
 * Maps the id of a system disposition to an icon inside a round badge. The template compares the
 * id with the known system ids and renders at most one icon.
 */
import { Component, input } from '@angular/core';
import { SystemDispositionId } from '@data/dispositions/disposition.model';
import { IconHangUpComponent, IconVoiceMailComponent } from '@ui-kit/icons/icons.component';
import {
  IconAntispamComponent,
  IconBusyComponent,
  IconCallCancelComponent,
  IconCallMissedComponent,
  IconInvalidNumberComponent,
} from '../../../icons/dialer-icons.component';

/**
 * The badge is drawn by the host element, so its size and background don't depend on the icon. An
 * id without a case leaves an empty circle, which keeps rows aligned. Two outcomes,
 * `droppedByContact` and `contactAbandoned`, deliberately have separate cases with the same icon.
 */
@Component({
  selector: 'app-disposition-icon',
  imports: [
    IconAntispamComponent,
    IconBusyComponent,
    IconCallCancelComponent,
    IconCallMissedComponent,
    IconHangUpComponent,
    IconInvalidNumberComponent,
    IconVoiceMailComponent,
  ],
  template: `
    @switch (dispositionId()) {
      @case (ids.contactBusy) {
        <app-icon-busy class="icon--16px" />
      }
      @case (ids.contactNoAnswer) {
        <app-icon-call-missed class="icon--16px" />
      }
      @case (ids.agentAbandoned) {
        <app-icon-call-cancel class="icon--16px" />
      }
      @case (ids.droppedByContact) {
        <app-icon-hang-up class="icon--16px" />
      }
      @case (ids.invalidNumber) {
        <app-icon-invalid-number class="icon--16px" />
      }
      @case (ids.contactAbandoned) {
        <app-icon-hang-up class="icon--16px" />
      }
      @case (ids.answeringMachine) {
        <app-icon-voice-mail class="icon--16px" />
      }
      @case (ids.antispamBlocked) {
        <app-icon-antispam class="icon--16px" />
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      flex-shrink: 0;
      place-items: center;
      width: 32px;
      height: 32px;
      border-radius: 50%;
      background: var(--color-primary-120);
    }
  `,
})
export class DispositionIconComponent {
  /**
   * Typed as a plain string, so the compiler accepts ids that have no case in the template.
   */
  readonly dispositionId = input.required<string>();

  /**
   * A template can reach only members of its class, so the imported ids have to be exposed here.
   */
  protected readonly ids = SystemDispositionId;
}
