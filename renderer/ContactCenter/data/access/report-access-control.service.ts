/*
 * Answers which reports the user may see and whether they may export them, with a separate scope
 * for each question.
 */
import { inject, Service } from '@angular/core';
import { AccessControlService } from '@core/access-control/access-control.service';

@Service()
export class ReportAccessControlService {
  private readonly accessControlService = inject(AccessControlService);

  mayViewBasic(): boolean {
    return this.accessControlService.isAllowed('view', 'reports:basic');
  }

  mayViewAdvanced(): boolean {
    return this.accessControlService.isAllowed('view', 'reports:advanced');
  }

  mayViewPage(): boolean {
    // Either kind of report is enough to open the page.
    return this.mayViewBasic() || this.mayViewAdvanced();
  }

  mayExport(): boolean {
    // Exporting asks for "full", not "view" as the reports do.
    return this.accessControlService.isAllowed('full', 'reports:exports');
  }
}
