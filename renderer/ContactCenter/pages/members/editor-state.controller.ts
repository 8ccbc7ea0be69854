import { Service } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

/** Which sections of the member editor have errors. */
export type MemberEditorFormErrors = {
  profile: boolean;
  address: boolean;
  access_settings: boolean;
  role: boolean;
};

/** The state that the member editor shares with its menu and with the guard of its route. */
@Service({ autoProvided: false })
export class EditorStateController {
  /** The name of the visible section. */
  readonly viewState$ = new BehaviorSubject('profile');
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
