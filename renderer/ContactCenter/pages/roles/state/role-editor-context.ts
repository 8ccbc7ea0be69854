import { Service } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

/** What the role editor tells the guard of its route. */
@Service({ autoProvided: false })
export class RoleEditorContext {
  /** True while the editor holds changes that are not saved. */
  readonly formDirty$ = new BehaviorSubject(false);
  /** True while the backend has not answered yet. */
  readonly saving$ = new BehaviorSubject(false);
}
