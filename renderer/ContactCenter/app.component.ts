import { Component } from '@angular/core';
import { RouterOutlet } from '@angular/router';
import { ModalComponent } from '@ui-kit/modal/modal.component';
import { ToastNotificationsContainerComponent } from '@ui-kit/toasts/toast-notifications-container.component';

@Component({
  selector: 'app-root',
  imports: [ModalComponent, RouterOutlet, ToastNotificationsContainerComponent],
  template: `
    <router-outlet />
    <app-toast-notifications-container />
    <app-modal />
  `,
  styleUrl: './app.component.scss',
})
export class AppComponent {}
