import { inject, Service } from '@angular/core';
import { ModalService } from '@ui-kit/modal/modal.service';
import { FileUploadService } from './file-upload.service';

/** Asks before unsent files are lost. */
@Service()
export class InteractionsDraftController {
  private readonly fileUploadService = inject(FileUploadService);
  private readonly modalService = inject(ModalService);
  private readonly questions = new Map<string, Promise<boolean>>();

  /**
   * Returns whether the user may leave the interaction. `force` drops the files without a question.
   */
  async exitFromInteraction(id: string, force = false): Promise<boolean> {
    if (!this.fileUploadService.getContactCache(id)) return true;
    if (!force && !(await this.ask(id))) return false;
    this.removeFiles(id);
    return true;
  }

  removeFiles(id: string): void {
    this.fileUploadService.clearContactCacheById(id);
  }

  /** Callers share the answer to an open question. */
  private ask(id: string): Promise<boolean> {
    const open = this.questions.get(id);
    if (open) return open;
    const question = {
      title: 'Attachments will be lost',
      description: 'If you switch to another client, the attached files will not be saved',
      confirmText: 'Continue',
      cancelText: 'Go back',
    };
    const answer = this.modalService.ask(question).finally(() => this.questions.delete(id));
    this.questions.set(id, answer);
    return answer;
  }
}
