import { Component, inject } from '@angular/core';
import { ModalService, type ModalProperties } from '@ui-kit/modal/modal.service';
import { take } from 'rxjs';
import { fillerSentence, formattedSentence } from './filler';

@Component({
  selector: 'app-modal-demo',
  template: `
    <h2>Modals</h2>
    <div class="demo-panel light">
      <button type="button" class="primary" (click)="openRegular()">Open regular</button>
      <button type="button" class="primary" (click)="openFormatted()">Open formatted</button>
    </div>
  `,
})
export class ModalDemoComponent {
  private readonly modalService = inject(ModalService);

  protected openRegular(): void {
    this.open({ description: fillerSentence }, 'Regular modal successfully closed');
  }

  protected openFormatted(): void {
    const properties = { description: formattedSentence, allowHtml: true };
    this.open(properties, 'Html modal successfully closed');
  }

  private open(
    properties: Pick<ModalProperties, 'description' | 'allowHtml'>,
    confirmation: string,
  ): void {
    this.modalService
      .showModal(true, {
        title: 'Modal title',
        confirmText: 'Confirm',
        cancelText: 'Cancel',
        ...properties,
      })
      .pipe(take(1))
      .subscribe((answer) =>
        console.log(answer === 'confirmed' ? confirmation : 'Modal cancelled'),
      );
  }
}
