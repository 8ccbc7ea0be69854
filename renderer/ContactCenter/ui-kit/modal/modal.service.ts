import { Service, signal } from '@angular/core';
import { firstValueFrom, Subject, type Observable } from 'rxjs';

export type ModalProperties = {
  title: string;
  /** Plain text, or HTML if `allowHtml` is set. */
  description: string;
  confirmText: string;
  cancelText: string;
  allowHtml?: boolean;
  closeTooltip?: string;
};

export type ModalResult = 'confirmed' | 'cancelled' | 'closed';

const defaultProperties: ModalProperties = {
  title: 'Confirm action',
  description: 'Click Ok to confirm',
  confirmText: 'Ok',
  cancelText: 'Cancel',
};

/**
 * Asks the user to confirm an action. All questions share one dialog, so a new question replaces
 * the previous one.
 */
@Service()
export class ModalService {
  private readonly _$visibilityChanged = new Subject<boolean>();
  private readonly _$modalChanged = new Subject<ModalProperties>();
  private readonly _$modalConfirmed = new Subject<ModalResult>();
  readonly $visibilityChanged = this._$visibilityChanged.asObservable();
  readonly $modalChanged = this._$modalChanged.asObservable();
  readonly $modalConfirmed = this._$modalConfirmed.asObservable();
  /** An element that stays usable while a question is open, for example the call controls. */
  readonly inReach = signal<HTMLElement | null>(null);
  private isQuestionOpen = false;

  /** Shows the question, and returns whether the user has confirmed it. */
  async ask(question: ModalProperties): Promise<boolean> {
    return (await firstValueFrom(this.showModal(true, question))) === 'confirmed';
  }

  /**
   * Shows or hides the dialog. Callers must take only the first result, because the observable also
   * emits the results of later questions.
   */
  showModal(show: boolean, properties = defaultProperties): Observable<ModalResult> {
    // Ends the previous question. Otherwise its caller would receive the answer to the new one.
    const isPreviousQuestionOpen = this.isQuestionOpen;
    if (isPreviousQuestionOpen) this.confirmModal('closed');
    this.isQuestionOpen = show;
    this._$visibilityChanged.next(show);
    this._$modalChanged.next(properties);
    return this.$modalConfirmed;
  }

  /** Closes the dialog and then emits the result. */
  confirmModal(result: ModalResult): void {
    this.isQuestionOpen = false;
    this._$visibilityChanged.next(false);
    this._$modalConfirmed.next(result);
  }
}
