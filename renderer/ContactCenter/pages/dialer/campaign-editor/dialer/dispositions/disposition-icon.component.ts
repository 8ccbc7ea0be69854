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

/** The icon of a system disposition, in a round badge. */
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
        <app-icon-busy />
      }
      @case (ids.contactNoAnswer) {
        <app-icon-call-missed />
      }
      @case (ids.agentAbandoned) {
        <app-icon-call-cancel />
      }
      @case (ids.droppedByContact) {
        <app-icon-hang-up />
      }
      @case (ids.invalidNumber) {
        <app-icon-invalid-number />
      }
      @case (ids.contactAbandoned) {
        <app-icon-hang-up />
      }
      @case (ids.answeringMachine) {
        <app-icon-voice-mail />
      }
      @case (ids.antispamBlocked) {
        <app-icon-antispam />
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
  readonly dispositionId = input.required<string>();

  protected readonly ids = SystemDispositionId;
}
