import { Service } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

/** Shares the editor's state with the guard of its route, which decides whether the user can leave. */
@Service({ autoProvided: false })
export class RoleEditorContext {
  /** Whether the editor has unsaved changes. */
  readonly formDirty$ = new BehaviorSubject(false);
  /** Whether a save is in flight. */
  readonly saving$ = new BehaviorSubject(false);
}
