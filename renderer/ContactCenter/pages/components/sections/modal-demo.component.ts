/*
 * Opens a plain and a formatted modal and logs how each one ended. Both buttons go through open(),
 * which adds the shared title and button texts, waits for the answer and picks the message to log.
 */
import { Component, inject } from '@angular/core';
import { ModalService, type ModalProperties } from '@ui-kit/modal/modal.service';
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
    // The void operator marks the promise as deliberately not awaited, so the click handler
    // returns while the modal is still open.
    void this.open({ description: fillerSentence }, 'Regular modal successfully closed');
  }

  protected openFormatted(): void {
    const properties = { description: formattedSentence, allowHtml: true };
    void this.open(properties, 'Html modal successfully closed');
  }

  private async open(
    properties: Pick<ModalProperties, 'description' | 'allowHtml'>,
    confirmedText: string,
  ): Promise<void> {
    // The caller's properties are spread last, so they would win over the shared texts; the Pick
    // type limits them to the description and the HTML flag.
    const isConfirmed = await this.modalService.ask({
      title: 'Modal title',
      confirmText: 'Confirm',
      cancelText: 'Cancel',
      ...properties,
    });
    console.log(isConfirmed ? confirmedText : 'Modal cancelled');
  }
}
