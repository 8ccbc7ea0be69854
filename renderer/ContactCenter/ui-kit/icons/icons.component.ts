/*
 * Turns drawing data into components, so that a template can place an icon by its tag name. A
 * class hands `iconTemplate` a `drawing` signal, and the template draws nothing while that signal
 * holds undefined. The signal is filled in one of three ways: `byType` looks the drawing up by the
 * inherited `type` input, a constant `signal` gives the same drawing for both types, and a
 * `computed` applies a rule of its own. Which way an icon uses decides what a caller gets for
 * `filled`: another drawing, the same one or an empty element.
 */
import { Component, computed, input, signal } from '@angular/core';
import * as drawings from './drawings.model';
import { IconBaseDirective, iconTemplate } from './icon-base.directive';

/**
 * Each size needs an entry in `plusDrawings`, so extend both together.
 */
export type IconPlusSize = 'small' | 'medium' | 'larger';

/**
 * Keyed by `IconPlusSize`. The lookup in `IconPlusComponent` has no fallback, so a size without an
 * entry here would give an empty icon.
 */
const plusDrawings = {
  small: drawings.plusSmall,
  medium: drawings.plusMedium,
  larger: drawings.plusLarger,
};

/**
 * The class `app-icon` and the `type` input come from the base directive, because Angular inherits
 * host metadata and inputs. The template isn't inherited, so each decorator has to name it.
 */
@Component({ selector: 'app-icon-add-user', template: iconTemplate })
export class IconAddUserComponent extends IconBaseDirective {
  /**
   * `type` defaults to `linear`, so the icon appears without any input. With `filled`, the lookup
   * finds no entry and returns undefined, which leaves the element empty. To support `filled`, add
   * an entry here.
   */
  protected readonly drawing = this.byType({ linear: drawings.addUser });
}

@Component({ selector: 'app-icon-arrow-left', template: iconTemplate })
export class IconArrowLeftComponent extends IconBaseDirective {
  /**
   * The template calls `drawing()`, so even a fixed drawing has to be wrapped in a signal. The
   * inherited `type` input is still accepted but has no effect: `filled` shows `arrowLeft` too.
   */
  protected readonly drawing = signal(drawings.arrowLeft);
}

@Component({ selector: 'app-icon-arrow-left-right', template: iconTemplate })
export class IconArrowLeftRightComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.arrowLeftRight);
}

@Component({ selector: 'app-icon-bell', template: iconTemplate })
export class IconBellComponent extends IconBaseDirective {
  /**
   * Both types have an entry, so a change of `type` swaps the drawing in place. The lookup runs
   * inside a computed, which is why the swap needs no further code.
   */
  protected readonly drawing = this.byType({
    linear: drawings.bell,
    filled: drawings.bellFilled,
  });
}

@Component({ selector: 'app-icon-calendar', template: iconTemplate })
export class IconCalendarComponent extends IconBaseDirective {
  /**
   * Has no `filled` entry, so a caller must leave `type` at `linear` to see the calendar.
   */
  protected readonly drawing = this.byType({ linear: drawings.calendar });
}

@Component({ selector: 'app-icon-cancel', template: iconTemplate })
export class IconCancelComponent extends IconBaseDirective {
  /**
   * Fixed for both types, unlike `IconCloseComponent`, which has a separate `filled` drawing.
   */
  protected readonly drawing = signal(drawings.cancel);
}

@Component({ selector: 'app-icon-change-password', template: iconTemplate })
export class IconChangePasswordComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.changePassword);
}

@Component({ selector: 'app-icon-check', template: iconTemplate })
export class IconCheckComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.check);
}

/**
 * `small` has no `booleanAttribute` transform, so a template must bind a real boolean to it. A
 * bare attribute would pass an empty string, which is falsy.
 */
@Component({ selector: 'app-icon-chevron-down', template: iconTemplate })
export class IconChevronDownComponent extends IconBaseDirective {
  /** Whether to use the 12 px drawing, which is the same for linear and filled icons. */
  readonly small = input(false);

  /**
   * Holds the choice by type alone. `byType` may be called in a field initializer because the base
   * class has already created `type` by then.
   */
  private readonly typedDrawing = this.byType({
    linear: drawings.chevronDown,
    filled: drawings.chevronDownFilled,
  });
  /**
   * `small` wins over `type`: with `small` true and `type` set to `filled`, the result is
   * `chevronDownSmall`. The typed drawing isn't read in that case, so a change of `type` doesn't
   * recompute this signal until `small` is false again.
   */
  protected readonly drawing = computed(() =>
    this.small() ? drawings.chevronDownSmall : this.typedDrawing(),
  );
}

@Component({ selector: 'app-icon-chevron-left', template: iconTemplate })
export class IconChevronLeftComponent extends IconBaseDirective {
  /**
   * Left and right chevrons both cover the two types, so a pair of them can share one `type`
   * value. Neither has the `small` input of the down chevron.
   */
  protected readonly drawing = this.byType({
    linear: drawings.chevronLeft,
    filled: drawings.chevronLeftFilled,
  });
}

@Component({ selector: 'app-icon-chevron-right', template: iconTemplate })
export class IconChevronRightComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({
    linear: drawings.chevronRight,
    filled: drawings.chevronRightFilled,
  });
}

@Component({ selector: 'app-icon-close', template: iconTemplate })
export class IconCloseComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({
    linear: drawings.close,
    filled: drawings.closeFilled,
  });
}

@Component({ selector: 'app-icon-cloud-download', template: iconTemplate })
export class IconCloudDownloadComponent extends IconBaseDirective {
  /**
   * The download and upload clouds both lack a `filled` entry, so either one is empty for that
   * type.
   */
  protected readonly drawing = this.byType({ linear: drawings.cloudDownload });
}

@Component({ selector: 'app-icon-cloud-upload', template: iconTemplate })
export class IconCloudUploadComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.cloudUpload });
}

@Component({ selector: 'app-icon-columns', template: iconTemplate })
export class IconColumnsComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.columns });
}

@Component({ selector: 'app-icon-copy', template: iconTemplate })
export class IconCopyComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.copy);
}

@Component({ selector: 'app-icon-danger', template: iconTemplate })
export class IconDangerComponent extends IconBaseDirective {
  /**
   * Ignores `type`, whereas `IconWarningComponent` changes its drawing with it. Swapping one for
   * the other can therefore change how `filled` looks.
   */
  protected readonly drawing = signal(drawings.danger);
}

@Component({ selector: 'app-icon-download', template: iconTemplate })
export class IconDownloadComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.download });
}

@Component({ selector: 'app-icon-education', template: iconTemplate })
export class IconEducationComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.education });
}

@Component({ selector: 'app-icon-external-link', template: iconTemplate })
export class IconExternalLinkComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({
    linear: drawings.externalLink,
    filled: drawings.externalLinkFilled,
  });
}

@Component({ selector: 'app-icon-eye', template: iconTemplate })
export class IconEyeComponent extends IconBaseDirective {
  /**
   * Has a drawing for each type, but `IconEyeCrossedComponent` has just one. A button that
   * switches between the two icons with `type` set to `filled` goes from `eyeFilled` to
   * `eyeCrossed`.
   */
  protected readonly drawing = this.byType({ linear: drawings.eye, filled: drawings.eyeFilled });
}

@Component({ selector: 'app-icon-eye-crossed', template: iconTemplate })
export class IconEyeCrossedComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.eyeCrossed);
}

@Component({ selector: 'app-icon-file', template: iconTemplate })
export class IconFileComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.file);
}

@Component({ selector: 'app-icon-filter', template: iconTemplate })
export class IconFilterComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.filter });
}

@Component({ selector: 'app-icon-hang-up', template: iconTemplate })
export class IconHangUpComponent extends IconBaseDirective {
  /**
   * The fields of `IconDrawing` travel together, so a type can bring its own width, height and
   * view box along with its path.
   */
  protected readonly drawing = this.byType({
    linear: drawings.hangUp,
    filled: drawings.hangUpFilled,
  });
}

@Component({ selector: 'app-icon-image', template: iconTemplate })
export class IconImageComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.image);
}

@Component({ selector: 'app-icon-inbound-call', template: iconTemplate })
export class IconInboundCallComponent extends IconBaseDirective {
  /**
   * The drawing is called `inbound`, without the "call" of the class name.
   * `IconOutboundCallComponent` follows the same pattern with `outbound`.
   */
  protected readonly drawing = this.byType({ linear: drawings.inbound });
}

@Component({ selector: 'app-icon-info', template: iconTemplate })
export class IconInfoComponent extends IconBaseDirective {
  /**
   * One drawing serves both types, so callers needn't set `type`.
   */
  protected readonly drawing = signal(drawings.info);
}

@Component({ selector: 'app-icon-keyboard', template: iconTemplate })
export class IconKeyboardComponent extends IconBaseDirective {
  /**
   * A comparison replaces the lookup here, so the result is never undefined. Any type other than
   * `filled` gets `keyboard`, and that would include a type added to `IconType` later, for which
   * `byType` would give an empty icon.
   */
  protected readonly drawing = computed(() =>
    this.type() === 'filled' ? drawings.keyboardFilled : drawings.keyboard,
  );
}

@Component({ selector: 'app-icon-lock', template: iconTemplate })
export class IconLockComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.lock, filled: drawings.lockFilled });
}

@Component({ selector: 'app-icon-mail', template: iconTemplate })
export class IconMailComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.mail);
}

@Component({ selector: 'app-icon-merge', template: iconTemplate })
export class IconMergeComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.merge });
}

@Component({ selector: 'app-icon-message', template: iconTemplate })
export class IconMessageComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.message });
}

@Component({ selector: 'app-icon-more', template: iconTemplate })
export class IconMoreComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.more });
}

@Component({ selector: 'app-icon-more-horizontal', template: iconTemplate })
export class IconMoreHorizontalComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.moreHorizontal });
}

@Component({ selector: 'app-icon-outbound-call', template: iconTemplate })
export class IconOutboundCallComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.outbound });
}

@Component({ selector: 'app-icon-pause', template: iconTemplate })
export class IconPauseComponent extends IconBaseDirective {
  /**
   * Pause and play both have a `linear` entry alone, so a button that switches between them must
   * use `linear` for both.
   */
  protected readonly drawing = this.byType({ linear: drawings.pause });
}

@Component({ selector: 'app-icon-pencil', template: iconTemplate })
export class IconPencilComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({
    linear: drawings.pencil,
    filled: drawings.pencilFilled,
  });
}

@Component({ selector: 'app-icon-phone', template: iconTemplate })
export class IconPhoneComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({
    linear: drawings.phone,
    filled: drawings.phoneFilled,
  });
}

@Component({ selector: 'app-icon-play', template: iconTemplate })
export class IconPlayComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.play });
}

@Component({ selector: 'app-icon-plus', template: iconTemplate })
export class IconPlusComponent extends IconBaseDirective {
  /**
   * Takes effect only while `type` is `linear`. It picks a drawing with its own dimensions instead
   * of scaling one drawing.
   */
  readonly size = input<IconPlusSize>('larger');

  /**
   * With `linear` and `small` the result is `plusSmall`, and with the default inputs it is
   * `plusLarger`. With `filled` it is undefined for every size, just as `byType` would return for
   * a missing entry.
   */
  protected readonly drawing = computed(() =>
    this.type() === 'linear' ? plusDrawings[this.size()] : undefined,
  );
}

@Component({ selector: 'app-icon-profile', template: iconTemplate })
export class IconProfileComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({
    linear: drawings.profile,
    filled: drawings.profileFilled,
  });
}

@Component({ selector: 'app-icon-recording', template: iconTemplate })
export class IconRecordingComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.recording);
}

@Component({ selector: 'app-icon-refresh', template: iconTemplate })
export class IconRefreshComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.refresh });
}

@Component({ selector: 'app-icon-reorder', template: iconTemplate })
export class IconReorderComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.reorder });
}

@Component({ selector: 'app-icon-reset-password', template: iconTemplate })
export class IconResetPasswordComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.resetPassword);
}

/**
 * Doesn't extend `IconBaseDirective`, so it has no `type` input and has to set the class
 * `app-icon` itself. Without that class, CSS rules written for `app-icon` wouldn't match this
 * element.
 */
@Component({ selector: 'app-icon-rocket', template: iconTemplate, host: { class: 'app-icon' } })
export class IconRocketComponent {
  /**
   * `iconTemplate` reads a member with this name, so it has to stay `drawing` even though no base
   * class demands it here.
   */
  protected readonly drawing = signal(drawings.rocket);
}

@Component({ selector: 'app-icon-sand-clock', template: iconTemplate })
export class IconSandClockComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({
    linear: drawings.sandClock,
    filled: drawings.sandClockFilled,
  });
}

@Component({ selector: 'app-icon-search', template: iconTemplate })
export class IconSearchComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.search });
}

@Component({ selector: 'app-icon-settings', template: iconTemplate })
export class IconSettingsComponent extends IconBaseDirective {
  /**
   * The comparison is the reverse of the one in `IconKeyboardComponent`: here any type other than
   * `linear` gets the filled drawing. The two current types both have a result, so the icon is
   * never empty.
   */
  protected readonly drawing = computed(() =>
    this.type() === 'linear' ? drawings.settings : drawings.settingsFilled,
  );
}

@Component({ selector: 'app-icon-sign-out', template: iconTemplate })
export class IconSignOutComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.signOut);
}

@Component({ selector: 'app-icon-speaker', template: iconTemplate })
export class IconSpeakerComponent extends IconBaseDirective {
  /**
   * Stays the same for `filled`, whereas `IconTalkingSpeakerComponent` becomes empty. Code that
   * alternates between the two must keep `type` at `linear`, or the talking state shows nothing.
   */
  protected readonly drawing = signal(drawings.speaker);
}

@Component({ selector: 'app-icon-sticky-note', template: iconTemplate })
export class IconStickyNoteComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.stickyNote);
}

@Component({ selector: 'app-icon-talking-speaker', template: iconTemplate })
export class IconTalkingSpeakerComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({ linear: drawings.talkingSpeaker });
}

@Component({ selector: 'app-icon-team', template: iconTemplate })
export class IconTeamComponent extends IconBaseDirective {
  /**
   * The keys must be values of `IconType`, because `byType` accepts a partial record of them. A
   * misspelt key in this literal is a compile error, but a missing one isn't.
   */
  protected readonly drawing = this.byType({ linear: drawings.team, filled: drawings.teamFilled });
}

@Component({ selector: 'app-icon-transcription', template: iconTemplate })
export class IconTranscriptionComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.transcription);
}

@Component({ selector: 'app-icon-trash', template: iconTemplate })
export class IconTrashComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.trash);
}

@Component({ selector: 'app-icon-undo', template: iconTemplate })
export class IconUndoComponent extends IconBaseDirective {
  /**
   * The lookup has `linear` alone, so `filled` gives an empty element, in contrast to the fixed
   * trash icon above.
   */
  protected readonly drawing = this.byType({ linear: drawings.undo });
}

@Component({ selector: 'app-icon-voice-mail', template: iconTemplate })
export class IconVoiceMailComponent extends IconBaseDirective {
  protected readonly drawing = signal(drawings.voiceMail);
}

@Component({ selector: 'app-icon-warning', template: iconTemplate })
export class IconWarningComponent extends IconBaseDirective {
  protected readonly drawing = this.byType({
    linear: drawings.warning,
    filled: drawings.warningFilled,
  });
}

@Component({ selector: 'app-icon-x-circle', template: iconTemplate })
export class IconXCircleComponent extends IconBaseDirective {
  /**
   * Both entries are needed for an icon that marks a state through `type`, since a missing one
   * would make it vanish instead of changing its look.
   */
  protected readonly drawing = this.byType({
    linear: drawings.xCircle,
    filled: drawings.xCircleFilled,
  });
}

/** All icons in this file. The workbench shows them. */
export const IconsModule = [
  IconAddUserComponent,
  IconArrowLeftComponent,
  IconArrowLeftRightComponent,
  IconBellComponent,
  IconCalendarComponent,
  IconCancelComponent,
  IconChangePasswordComponent,
  IconCheckComponent,
  IconChevronDownComponent,
  IconChevronLeftComponent,
  IconChevronRightComponent,
  IconCloseComponent,
  IconCloudDownloadComponent,
  IconCloudUploadComponent,
  IconColumnsComponent,
  IconCopyComponent,
  IconDangerComponent,
  IconDownloadComponent,
  IconEducationComponent,
  IconExternalLinkComponent,
  IconEyeComponent,
  IconEyeCrossedComponent,
  IconFileComponent,
  IconFilterComponent,
  IconHangUpComponent,
  IconImageComponent,
  IconInboundCallComponent,
  IconInfoComponent,
  IconKeyboardComponent,
  IconLockComponent,
  IconMergeComponent,
  IconMessageComponent,
  IconMoreComponent,
  IconMoreHorizontalComponent,
  IconOutboundCallComponent,
  IconPauseComponent,
  IconPencilComponent,
  IconPhoneComponent,
  IconPlayComponent,
  IconPlusComponent,
  IconProfileComponent,
  IconRecordingComponent,
  IconRefreshComponent,
  IconReorderComponent,
  IconResetPasswordComponent,
  IconRocketComponent,
  IconSandClockComponent,
  IconSearchComponent,
  IconSettingsComponent,
  IconSignOutComponent,
  IconSpeakerComponent,
  IconStickyNoteComponent,
  IconTalkingSpeakerComponent,
  IconTeamComponent,
  IconTranscriptionComponent,
  IconTrashComponent,
  IconUndoComponent,
  IconVoiceMailComponent,
  IconWarningComponent,
  IconXCircleComponent,
] as const;
