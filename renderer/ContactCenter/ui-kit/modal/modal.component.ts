import { A11yModule } from '@angular/cdk/a11y';
import { OverlayContainer } from '@angular/cdk/overlay';
import { Component, computed, effect, ElementRef, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { MatDialog } from '@angular/material/dialog';
import { Router } from '@angular/router';
import { filter, fromEvent, merge } from 'rxjs';
import { rememberFocus } from '../directives/pass-focus-on';
import { selectPageChanges } from './page-changes';
import { ModalContentComponent } from './modal-content.component';
import { ModalService, type ModalResult } from './modal.service';

/** Returns a clip path for the whole window, with a hole where the element is. */
function createGap(element: HTMLElement): string {
  const { left, top, width, height } = element.getBoundingClientRect();
  return `path(evenodd, "M0 0h99999v99999h-99999z M${left} ${top}h${width}v${height}h${-width}z")`;
}

/**
 * The dialog ignores Enter for this long after the user has typed, because the key press was
 * probably meant for a text field.
 */
const TYPING_MS = 1000;
const isTyping = ({ key }: KeyboardEvent): boolean => key.length === 1 || key === 'Backspace';

const shadeColor = 'var(--color-primary-220-50)';

/** Renders the dialog of `ModalService`. */
@Component({
  selector: 'app-modal',
  imports: [A11yModule, ModalContentComponent],
  templateUrl: './modal.component.html',
  styleUrl: './modal.component.scss',
  host: {
    '(document:keydown)': 'answerByKey($event)',
    // Without `stopPropagation`, an open menu behind the dialog would also handle the keys.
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
  /** An element of the page that stays usable while the dialog is open. */
  protected readonly usableElement = this.modalService.inReach;
  protected readonly gap = signal<string | null>(null);
  private questionShownAt = 0;
  private lastTypedAt = -Infinity;

  protected readonly properties = computed(() => (this.isShown() ? this.content() : undefined));

  constructor() {
    this.cutUsableElementOutOfShade();
    this.restoreFocusAfterClosing();
    this.modalService.$modalChanged.pipe(takeUntilDestroyed()).subscribe(() => {
      this.questionShownAt = performance.now();
      this.moveToFront();
    });
    this.rememberTypingTime();
    selectPageChanges(inject(Router))
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.closeAllDialogs());
  }

  private cutUsableElementOutOfShade(): void {
    effect((onCleanup) => {
      const element = this.usableElement();
      const shade = this.shade()?.nativeElement;
      if (!element || !shade) return;
      // The element is the softphone. Its size depends on the number of calls, and its position on
      // the size of the window.
      const observer = new ResizeObserver(() => this.gap.set(createGap(element)));
      observer.observe(element);
      observer.observe(shade);
      // Dims the page where it is visible between the softphone's calls.
      element.style.background = shadeColor;
      onCleanup(() => {
        observer.disconnect();
        element.style.background = '';
        this.gap.set(null);
      });
    });
  }

  private restoreFocusAfterClosing(): void {
    effect((onCleanup) => {
      if (!this.isShown()) return;
      const restoreFocus = rememberFocus();
      onCleanup(() =>
        // Waits until the page has reacted to the answer, because the page may remove the control
        // that had the focus.
        setTimeout(() => {
          const isNextQuestionOpen = this.isShown();
          if (isNextQuestionOpen) return;
          this.removeFocusFromDialog();
          restoreFocus();
        }),
      );
    });
  }

  /** While the dialog is fading out, it may still have the focus. */
  private removeFocusFromDialog(): void {
    const { activeElement } = document;
    if (activeElement instanceof HTMLElement && this.host.contains(activeElement)) {
      activeElement.blur();
    }
  }

  /**
   * Moves the dialog in front of open menus. The dialog's own tooltips still appear in front of it,
   * because they open later.
   */
  private moveToFront(): void {
    const container = this.overlays.getContainerElement();
    const isInFront = container.lastElementChild === this.host;
    if (!isInFront) container.append(this.host);
  }

  /**
   * Listens in the capture phase, because some fields stop the propagation of key events. The
   * `input` event is needed for input methods, which don't send typed characters as key events.
   */
  private rememberTypingTime(): void {
    merge(
      fromEvent<KeyboardEvent>(document, 'keydown', { capture: true }).pipe(filter(isTyping)),
      fromEvent(document, 'input', { capture: true }),
    )
      .pipe(takeUntilDestroyed())
      .subscribe(({ timeStamp }) => (this.lastTypedAt = timeStamp));
  }

  protected answer(result: ModalResult): void {
    this.modalService.confirmModal(result);
  }

  protected answerByKey(event: KeyboardEvent): void {
    // Ignores keys that are held down, and the key press that opened the dialog.
    const isNewKeyPress = !event.repeat && event.timeStamp > this.questionShownAt;
    if (!this.isShown() || !isNewKeyPress || this.isForUsableElement(event.target)) return;
    const answer = this.getAnswerOfKey(event);
    if (!answer) return;
    event.preventDefault(); // Shows other listeners that the key has been handled
    this.answer(answer);
  }

  private getAnswerOfKey(event: KeyboardEvent): ModalResult | null {
    if (event.key === 'Escape') return 'cancelled';
    if (event.key !== 'Enter') return null;
    const isUserTyping = event.timeStamp - this.lastTypedAt < TYPING_MS;
    const isClickOnButton = this.isOwnButton(event.target);
    return isUserTyping || isClickOnButton ? null : 'confirmed';
  }

  /**
   * Returns whether the key was pressed in the element that stays usable beside the dialog, or in
   * one of that element's menus.
   */
  private isForUsableElement(target: EventTarget | null): boolean {
    const element = this.usableElement();
    if (!element || !(target instanceof Node) || this.host.contains(target)) return false;
    return element.contains(target) || this.overlays.getContainerElement().contains(target);
  }

  /** Closes all dialogs, except for those that ask before they discard changes. */
  private closeAllDialogs(): void {
    if (this.isShown()) this.answer('cancelled');
    for (const dialog of [...this.matDialog.openDialogs]) {
      if (!dialog.disableClose) dialog.close();
    }
  }

  private isOwnButton(target: EventTarget | null): boolean {
    return target instanceof HTMLButtonElement && this.host.contains(target);
  }
}
