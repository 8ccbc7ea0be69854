import { Service } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

/** Shares the role editor's state with the route guard that decides whether the user can leave. */
@Service({ autoProvided: false })
export class RoleEditorContext {
  readonly formDirty$ = new BehaviorSubject(false);
  readonly saving$ = new BehaviorSubject(false);
}
