import { Service } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

/** Shares the editor's state with the guard of its route, which decides whether the user can leave. */
@Service({ autoProvided: false })
export class RoleEditorContext {
  readonly formDirty$ = new BehaviorSubject(false);
  readonly saving$ = new BehaviorSubject(false);
}
