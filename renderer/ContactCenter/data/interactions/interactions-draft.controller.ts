import { inject, Service } from '@angular/core';
import { ModalService } from '@ui-kit/modal/modal.service';
import { FileUploadService } from './file-upload.service';

/** Asks for confirmation before the user leaves a client with attached but unsent files. */
@Service()
export class InteractionsDraftController {
  private readonly fileUploadService = inject(FileUploadService);
  private readonly modalService = inject(ModalService);
  private readonly openQuestions = new Map<string, Promise<boolean>>();

  /**
   * Call this before opening another client. If there are unsent files, asks the user whether to
   * discard them, and returns false if the user decides to stay. `force` discards the files without
   * asking.
   */
  async exitFromInteraction(id: string, force = false): Promise<boolean> {
    const hasUnsentFiles = !!this.fileUploadService.getContactCache(id);
    if (!hasUnsentFiles) return true;
    const canFilesBeRemoved = force || (await this.confirmFileRemoval(id));
    if (!canFilesBeRemoved) return false;
    this.removeFiles(id);
    return true;
  }

  removeFiles(id: string): void {
    this.fileUploadService.clearContactCacheById(id);
  }

  /** If the dialog for this client is already open, returns its result instead of asking again. */
  private confirmFileRemoval(id: string): Promise<boolean> {
    const openQuestion = this.openQuestions.get(id);
    if (openQuestion) return openQuestion;
    const question = {
      title: 'Attachments will be lost',
      description: 'If you switch to another client, the attached files will not be saved',
      confirmText: 'Continue',
      cancelText: 'Go back',
    };
    const answer = this.modalService.ask(question).finally(() => this.openQuestions.delete(id));
    this.openQuestions.set(id, answer);
    return answer;
  }
}
