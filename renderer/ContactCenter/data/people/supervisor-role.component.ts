import { Component, input } from '@angular/core';
import type { SessionSupervisionMode } from '@core/realtime/interaction-event.model';
import {
  IconBargeInComponent,
  IconSpyComponent,
  IconWhisperComponent,
} from './users-icons.component';

/** Shows how a supervisor takes part in a call. Intercept mode has no icon. */
@Component({
  selector: 'app-supervisor-role',
  imports: [IconBargeInComponent, IconSpyComponent, IconWhisperComponent],
  template: `
    @switch (role()) {
      @case ('Spy') {
        <app-icon-spy class="icon--12px" />
      }
      @case ('Whisper') {
        <app-icon-whisper class="icon--12px" />
      }
      @case ('BargeIn') {
        <app-icon-barge-in class="icon--12px" />
      }
    }
  `,
  styles: `
    :host {
      display: inline-flex;
      flex-shrink: 0;
      align-items: center;
      justify-content: center;
      width: 20px;
      height: 16px;
      border-radius: var(--radius-s);
    }
    :host(.theme-light) {
      background: var(--color-primary-130);
      fill: var(--color-primary-220);
    }
    :host(.theme-dark) {
      background: var(--color-primary-190);
      fill: var(--color-accent-120);
    }
  `,
  host: { '[class]': `'theme-' + theme()` },
})
export class SupervisorRoleComponent {
  readonly role = input<SessionSupervisionMode | null>();
  readonly theme = input<'light' | 'dark'>('light');
}
