/*
 * Wraps the plain dropdown for filters whose options are fixed in code: direction, message type,
 * call result and media. The dropdown works with plain text ids, so each component converts them
 * on the way out, either to typed ids or to a boolean. Two of them also convert on the way in. The
 * parent holds the selection, and both the applied and the change events carry converted values.
 */
import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import type {
  CommunicationRequestState,
  RequestOrigin,
} from '@data/communications/communication-request.model';
import type { MessageType } from '@data/reports/preferences/report-preferences.model';
import { PlainDropdownFilterComponent } from '@ui-kit/filters/plain-dropdown-filter.component';
import {
  IconArrowLeftRightComponent,
  IconMessageComponent,
  IconPhoneComponent,
} from '@ui-kit/icons/icons.component';
import { IconQuaverTwoInclinedComponent } from '../icons/report-header-icons.component';
import {
  callDirections,
  callResults,
  keepChoices,
  messageDirections,
  messageTypes,
  toResultChoices,
  toResults,
} from './filter-choices.model';

/**
 * The emitted ids are checked against the choices on offer at that moment. With the message
 * choices, a selection of "inbound" and "internal" is emitted as "inbound" alone.
 */
@Component({
  selector: 'app-directions-filter',
  imports: [IconArrowLeftRightComponent, PlainDropdownFilterComponent],
  template: `
    <app-plain-dropdown-filter
      label="Direction"
      [popupWidth]="256"
      [items]="choices()"
      [selectedIds]="selectedIds()"
      (applied)="applied.emit(keepChoices($event, choices()))"
      (cleared)="cleared.emit()"
      (changed)="changed.emit(keepChoices($event, choices()))"
    >
      <app-icon-arrow-left-right />
    </app-plain-dropdown-filter>
  `,
})
export class DirectionsFilterComponent {
  readonly selectedIds = input<readonly RequestOrigin[]>([]);
  /** True for messages, because there are no internal messages and no campaign messages. */
  readonly hideCampaignAndInternalOptions = input(false, { transform: booleanAttribute });
  readonly applied = output<RequestOrigin[]>();
  readonly cleared = output();
  readonly changed = output<RequestOrigin[]>();

  /**
   * A template can reach only members of its class, so the imported function is exposed as a
   * field.
   */
  protected readonly keepChoices = keepChoices;
  protected readonly choices = computed(() =>
    this.hideCampaignAndInternalOptions() ? messageDirections : callDirections,
  );
}

/**
 * The choices never change here, so a plain field is enough where the direction filter needs a
 * computed signal.
 */
@Component({
  selector: 'app-message-type-filter',
  imports: [IconMessageComponent, PlainDropdownFilterComponent],
  template: `
    <app-plain-dropdown-filter
      label="Type"
      [popupWidth]="256"
      [items]="messageTypes"
      [selectedIds]="selectedIds()"
      (applied)="applied.emit(keepChoices($event, messageTypes))"
      (cleared)="cleared.emit()"
      (changed)="changed.emit(keepChoices($event, messageTypes))"
    >
      <app-icon-message />
    </app-plain-dropdown-filter>
  `,
})
export class MessageTypeFilterComponent {
  readonly selectedIds = input<readonly MessageType[]>([]);
  readonly applied = output<MessageType[]>();
  readonly cleared = output();
  readonly changed = output<MessageType[]>();

  protected readonly keepChoices = keepChoices;
  protected readonly messageTypes = messageTypes;
}

/**
 * Shows fewer options than there are results, so ids are translated in both directions. If the
 * parent passes "missed", the option "noAnswer" appears selected, and applying it emits "missed",
 * "noAnswer" and "voiceMail".
 */
@Component({
  selector: 'app-results-filter',
  imports: [IconPhoneComponent, PlainDropdownFilterComponent],
  template: `
    <app-plain-dropdown-filter
      label="Result"
      [popupWidth]="256"
      [items]="callResults"
      [selectedIds]="toResultChoices(selectedIds())"
      (applied)="applied.emit(toResults($event))"
      (cleared)="cleared.emit()"
      (changed)="changed.emit(toResults($event))"
    >
      <app-icon-phone />
    </app-plain-dropdown-filter>
  `,
})
export class ResultsFilterComponent {
  /**
   * Holds results as reports use them, not the ids of the options. Passing them to the dropdown
   * without toResultChoices would leave "missed" and "voiceMail" without a matching option.
   */
  readonly selectedIds = input<readonly CommunicationRequestState[]>([]);
  readonly applied = output<CommunicationRequestState[]>();
  readonly cleared = output();
  readonly changed = output<CommunicationRequestState[]>();

  protected readonly callResults = callResults;
  protected readonly toResultChoices = toResultChoices;
  protected readonly toResults = toResults;
}

/** Lets the user hide calls that have neither a recording nor a voicemail. */
@Component({
  selector: 'app-media-filter',
  imports: [IconQuaverTwoInclinedComponent, PlainDropdownFilterComponent],
  template: `
    <app-plain-dropdown-filter
      label="Media"
      itemVariant="toggle"
      [popupWidth]="256"
      [items]="items"
      [selectedIds]="selectedIds()"
      (applied)="applied.emit($event.length > 0)"
      (cleared)="cleared.emit()"
      (changed)="mediaOnlyChange.emit($event.length > 0)"
    >
      <app-icon-quaver-two-inclined />
    </app-plain-dropdown-filter>
  `,
})
export class MediaFilterComponent {
  readonly mediaOnly = input.required<boolean>();
  readonly applied = output<boolean>();
  readonly cleared = output();
  /**
   * The name is the input's name plus "Change", which is what Angular requires for two-way binding
   * to mediaOnly.
   */
  readonly mediaOnlyChange = output<boolean>();

  /**
   * With a single option, the selection can be reduced to a boolean: the template emits true if
   * the list of selected ids isn't empty.
   */
  protected readonly items = [
    { id: 'media-only', value: 'Show recorded calls and voicemails only' },
  ];
  /**
   * The reverse of that step: true becomes the list with "media-only", and false becomes an empty
   * list. Taking the id from items keeps the two in step.
   */
  protected readonly selectedIds = computed(() =>
    this.mediaOnly() ? this.items.map(({ id }) => id) : [],
  );
}
