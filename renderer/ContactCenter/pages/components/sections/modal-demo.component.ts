import { Component, inject, signal } from '@angular/core';
import { take } from 'rxjs';
import { ModalService } from '@ui-kit/modal/modal.service';

@Component({
  selector: 'app-modal-demo',
  template: `
    <h2>Confirmation dialog</h2>
    <div class="demo-panel">
      <button type="button" class="primary" (click)="ask()">Discard changes</button>
      <input aria-label="Page" placeholder="An input of the page" />
      <output>{{ answer() }}</output>
    </div>
  `,
})
export class ModalDemoComponent {
  private readonly modalService = inject(ModalService);
  protected readonly answer = signal('');

  protected ask(): void {
    this.modalService
      .showModal(true, {
        title: 'Discarding changes',
        description:
          'All unsaved changes will be lost and reset to the current settings.\n Are you sure you want to proceed?',
        confirmText: 'Yes, discard changes',
        cancelText: 'No, go back to edit',
      })
      .pipe(take(1))
      .subscribe((answer) => this.answer.set(answer));
  }
}
