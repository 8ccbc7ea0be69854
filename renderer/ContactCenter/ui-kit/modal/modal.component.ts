import { A11yModule } from '@angular/cdk/a11y';
import { OverlayContainer } from '@angular/cdk/overlay';
import { Component, computed, effect, ElementRef, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { MatDialog } from '@angular/material/dialog';
import { Router } from '@angular/router';
import { filter, fromEvent, merge } from 'rxjs';
import { rememberFocus } from '../directives/pass-focus-on';
import { selectAddressChanges } from './address-changes';
import { ModalContentComponent } from './modal-content.component';
import { ModalService, type ModalResult } from './modal.service';

/** Cuts out the place of an element; the outer edge lies beyond any window. */
function cutOut(element: HTMLElement): string {
  const { left, top, width, height } = element.getBoundingClientRect();
  return `path(evenodd, "M0 0h99999v99999h-99999z M${left} ${top}h${width}v${height}h${-width}z")`;
}

/** How long after a typed character Enter still belongs to the text. */
const TYPING_MS = 1000;
const isTyping = ({ key }: KeyboardEvent): boolean => key.length === 1 || key === 'Backspace';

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
  private readonly overlays = inject(OverlayContainer);
  private readonly shade = viewChild<ElementRef<HTMLElement>>('shade');
  protected readonly inReach = this.modalService.inReach;
  protected readonly gap = signal<string | null>(null);
  private askedAt = 0;
  private typedAt = -Infinity;

  protected readonly properties = computed(() => (this.isShown() ? this.content() : undefined));

  constructor() {
    effect((onCleanup) => {
      const [element, shade] = [this.inReach(), this.shade()?.nativeElement];
      if (!element || !shade) return;
      // Calls come and go, and the window may change.
      const observer = new ResizeObserver(() => this.gap.set(cutOut(element)));
      for (const watched of [element, shade]) observer.observe(watched);
      element.style.background = 'var(--color-primary-220-50)'; // between its parts one sees the page
      onCleanup(() => {
        observer.disconnect();
        element.style.background = '';
        this.gap.set(null);
      });
    });
    effect((onCleanup) => {
      if (!this.isShown()) return;
      const bringBack = rememberFocus();
      onCleanup(() =>
        // The answer has its effect on the page first.
        setTimeout(() => {
          if (this.isShown()) return; // another question has followed
          const focused = document.activeElement;
          // The dialog still fades out.
          if (focused instanceof HTMLElement && this.host.contains(focused)) focused.blur();
          bringBack();
        }),
      );
    });
    this.modalService.$modalChanged.pipe(takeUntilDestroyed()).subscribe(() => {
      this.askedAt = performance.now();
      // The dialog lies above open menus, but below the tooltips of its buttons.
      const container = this.overlays.getContainerElement();
      if (container.lastElementChild !== this.host) container.append(this.host);
    });
    // Before the fields, which keep some keys to themselves. An input method keeps all of them.
    merge(
      fromEvent<KeyboardEvent>(document, 'keydown', { capture: true }).pipe(filter(isTyping)),
      fromEvent(document, 'input', { capture: true }),
    )
      .pipe(takeUntilDestroyed())
      .subscribe(({ timeStamp }) => (this.typedAt = timeStamp));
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
    if (this.isForOther(event.target)) return;
    const isEscape = event.key === 'Escape';
    if (!isEscape && (event.key !== 'Enter' || this.isOwnButton(event.target))) return;
    if (!isEscape && event.timeStamp - this.typedAt < TYPING_MS) return;
    event.preventDefault(); // tells the page below that the key has had its effect
    this.answer(isEscape ? 'cancelled' : 'confirmed');
  }

  /** It was pressed in what stays in reach, or in a menu that has been opened there. */
  private isForOther(target: EventTarget | null): boolean {
    const element = this.inReach();
    if (!element || !(target instanceof Node) || this.host.contains(target)) return false;
    return element.contains(target) || this.overlays.getContainerElement().contains(target);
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
