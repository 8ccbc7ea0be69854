import { A11yModule } from '@angular/cdk/a11y';
import { OverlayContainer } from '@angular/cdk/overlay';
import { Component, computed, ElementRef, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { MatDialog } from '@angular/material/dialog';
import { Router } from '@angular/router';
import { selectAddressChanges } from './address-changes';
import { ModalContentComponent } from './modal-content.component';
import { ModalService, type ModalResult } from './modal.service';

/** Renders the dialog of `ModalService`. */
@Component({
  selector: 'app-modal',
  imports: [A11yModule, ModalContentComponent],
  templateUrl: './modal.component.html',
  styleUrl: './modal.component.scss',
  host: {
    '(document:keydown)': 'answerByKey($event)',
    // An open menu below the dialog would handle the keys too.
    '(keydown)': 'answerByKey($event); $event.stopPropagation()',
  },
})
export class ModalComponent {
  private readonly modalService = inject(ModalService);
  private readonly matDialog = inject(MatDialog);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly isShown = toSignal(this.modalService.$visibilityChanged);
  private readonly content = toSignal(this.modalService.$modalChanged);
  private askedAt = 0;

  protected readonly properties = computed(() => (this.isShown() ? this.content() : undefined));

  constructor() {
    const overlays = inject(OverlayContainer);
    this.modalService.$modalChanged.pipe(takeUntilDestroyed()).subscribe(() => {
      this.askedAt = performance.now();
      // The dialog lies above open menus, but below the tooltips of its buttons.
      const container = overlays.getContainerElement();
      if (container.lastElementChild !== this.host) container.append(this.host);
    });
    selectAddressChanges(inject(Router))
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.leaveAll());
  }

  protected answer(result: ModalResult): void {
    this.modalService.confirmModal(result);
  }

  protected answerByKey(event: KeyboardEvent): void {
    // Ignores a key that is held down, and the one that opened the dialog.
    if (!this.properties() || event.repeat || event.timeStamp <= this.askedAt) return;
    const isEscape = event.key === 'Escape';
    if (!isEscape && (event.key !== 'Enter' || this.isOwnButton(event.target))) return;
    event.preventDefault(); // tells the page below that the key has had its effect
    this.answer(isEscape ? 'cancelled' : 'confirmed');
  }

  /** Also closes the dialogs beside this one, but for those that ask before they lose something. */
  private leaveAll(): void {
    if (this.isShown()) this.answer('cancelled');
    for (const dialog of [...this.matDialog.openDialogs]) {
      if (!dialog.disableClose) dialog.close();
    }
  }

  private isOwnButton(target: EventTarget | null): boolean {
    return target instanceof HTMLButtonElement && this.host.contains(target);
  }
}
