/*
 * Builds the menu entries from the inputs and the current form errors, and passes on the user's
 * choice. Sections are switched through the shared `EditorStateController`: the form page writes
 * `formErrors$`, and both the page and this menu write `viewState$`. The settings are not a
 * section, so that choice goes to the parent as an output. A separate component holds the space
 * while the member loads.
 */
import { NgComponentOutlet, NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  output,
  type Type,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { IPC_PLATFORM, isDesktopPlatform } from '@core/platform/window';
import { membersRouting } from '@core/routing/members-routing';
import { UserTexts } from '@data/user-details/user-details.model';
import {
  IconDangerComponent,
  IconExternalLinkComponent,
  IconProfileComponent,
  IconSettingsComponent,
} from '@ui-kit/icons/icons.component';
import { EditorStateController } from '../editor-state.controller';
import { IconLocationComponent, IconLockOpenComponent } from '../icons/members-icons.component';
import { SETTINGS_QUERY_PARAM } from '../settings/settings-query-param';

/**
 * The first three are sections of the form. `openEntry` never puts 'openSettings' into
 * `viewState$`.
 */
export type EditorMenuState = 'profile' | 'emergency' | 'permissions' | 'openSettings';

type Entry = {
  state: EditorMenuState;
  label: string;
  /**
   * A component class, not an instance, as `NgComponentOutlet` expects.
   */
  icon: Type<unknown>;
  hasError: boolean;
  /**
   * Missing or empty means that there is nothing to show.
   */
  notice?: string;
};

/** Switches between the sections of the member editor and opens the member's other settings. */
@Component({
  selector: 'app-members-editor-menu',
  imports: [
    IconDangerComponent,
    IconExternalLinkComponent,
    NgComponentOutlet,
    NgTemplateOutlet,
    RouterLink,
  ],
  templateUrl: './members-editor-menu.component.html',
  styleUrl: './members-editor-menu.component.scss',
})
export class MembersEditorMenuComponent {
  readonly userGuid = input('');
  readonly showPermissions = input(true, { transform: booleanAttribute });
  readonly showSettings = input(true, { transform: booleanAttribute });
  /**
   * Whether the chosen role prevents the user from changing the business numbers. If so, the menu
   * shows a notice.
   */
  readonly blockPermissions = input(false, { transform: booleanAttribute });
  readonly action = output<'openSettings'>();

  private readonly editorStateController = inject(EditorStateController);
  private readonly membersRouting = inject(membersRouting);

  protected readonly isDesktop = isDesktopPlatform(inject(IPC_PLATFORM));
  /**
   * `MemberEditorComponent` looks for this key after loading and then opens the settings dialog.
   */
  protected readonly settingsQuery = { [SETTINGS_QUERY_PARAM]: 1 };
  protected readonly settingsLink = computed(() => [...this.membersRouting.edit, this.userGuid()]);
  /**
   * Also changes without a click here, for instance when a failed save opens the section with the
   * error.
   */
  protected readonly viewState = toSignal(this.editorStateController.viewState$);
  /**
   * Typed as possibly undefined, because `toSignal` has no initial value here; hence the `?.`
   * below. The profile flag covers an invalid role too.
   */
  private readonly errors = toSignal(this.editorStateController.formErrors$);
  /**
   * The array order is the menu order. With `showPermissions` false and `showSettings` true, the
   * entries are profile, emergency and openSettings. A blocked role keeps the permissions entry
   * and only adds the notice. `as const` keeps each `state` a literal, so that the spread entries
   * fit `Entry`.
   */
  protected readonly entries = computed((): Entry[] => [
    {
      state: 'profile',
      label: 'Personal information',
      icon: IconProfileComponent,
      hasError: !!this.errors()?.profile,
    },
    {
      state: 'emergency',
      label: 'Emergency address',
      icon: IconLocationComponent,
      hasError: !!this.errors()?.address,
    },
    ...(this.showPermissions()
      ? [
          {
            state: 'permissions',
            label: 'Permissions',
            icon: IconLockOpenComponent,
            hasError: false,
            notice: this.blockPermissions() ? UserTexts.ADMIN_PERMISSIONS_NOTICE : '',
          } as const,
        ]
      : []),
    ...(this.showSettings()
      ? [
          {
            state: 'openSettings',
            label: 'Settings',
            icon: IconSettingsComponent,
            hasError: false,
          } as const,
        ]
      : []),
  ]);

  protected openEntry(state: EditorMenuState): void {
    // The comparison also narrows the type: the output accepts only 'openSettings', and
    // `viewState$` gets one of the three sections. A section chosen during loading appears once
    // loading ends, because the page shows the profile until then.
    if (state === 'openSettings') this.action.emit(state);
    else this.editorStateController.viewState$.next(state);
  }
}

/** Loading placeholder for the menu and for the member's card above it. */
@Component({
  selector: 'app-members-editor-menu-loading',
  template: `
    <span class="card skeleton-animation__light"></span>
    @for (entry of [1, 2, 3]; track entry) {
      <span class="skeleton-animation__light"></span>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-s);
    }
    span {
      height: 48px;
    }
    .card {
      height: 96px;
      margin-bottom: var(--space-l);
    }
  `,
  host: { 'aria-busy': 'true' },
})
export class MembersEditorMenuLoadingComponent {}
