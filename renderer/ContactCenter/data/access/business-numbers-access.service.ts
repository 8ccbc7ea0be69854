/*
 * Answers questions about business numbers with checks on the "numbers" scope, and on a scope
 * built for each number when its call journal is concerned.
 */
import { inject, Service } from '@angular/core';
import { AccessControlService } from '@core/access-control/access-control.service';

@Service()
export class BusinessNumbersAccessService {
  private readonly accessControlService = inject(AccessControlService);

  hasFullAccess(): boolean {
    return this.accessControlService.isAllowed('full', 'numbers');
  }

  /**
   * Asks for "create" rather than "full", so it is a separate check from `hasFullAccess`.
   */
  mayAdd(): boolean {
    return this.accessControlService.isAllowed('create', 'numbers');
  }

  hasJournalAccessToBn(number: string): boolean {
    const digits = number.replace(/\D/, '');
    return this.accessControlService.isAllowed('full', `journal:calls:bn+${digits}`);
  }
}
