import { Service } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

/** Which sections of the member editor hold something that can't be saved. */
export type MemberEditorFormErrors = {
  profile: boolean;
  address: boolean;
  access_settings: boolean;
  role: boolean;
};

/** What the member editor, its menu and the guards of its routes share. Goes into their route. */
@Service({ autoProvided: false })
export class EditorStateController {
  /** The name of the section on show. */
  readonly viewState$ = new BehaviorSubject('profile');
  /** True while the editor holds changes that are not saved. */
  readonly formDirty$ = new BehaviorSubject(false);
  /** True from the click on "Save" until the service has answered. */
  readonly saving$ = new BehaviorSubject(false);
  readonly formErrors$ = new BehaviorSubject<MemberEditorFormErrors>({
    profile: false,
    address: false,
    access_settings: false,
    role: false,
  });
}
