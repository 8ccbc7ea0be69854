/*
 * Lays out one row of the participants menu: the role badge, the avatar, the name and optional
 * labels. A participant with a `user` is shown by full name and can be marked as "me" or as a
 * former employee. Without a `user`, the row falls back to the phone number and has no labels.
 */
import { Component, computed, input } from '@angular/core';
import { formatPhone } from '@core/utils/phone-utils.model';
import { UserIconComponent } from '@data/people/user-icon.component';
import { getFullUserName } from '@data/users/user-rules.model';
import { BasicLabelComponent } from '@ui-kit/badges/basic-label.component';
import { DeletedIconComponent } from '@ui-kit/badges/deleted-icon.component';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { ParticipantIconComponent } from './participant-icon.component';
import type { Participant } from './participant.model';

@Component({
  selector: 'app-participant-item',
  imports: [
    BasicLabelComponent,
    CutTextDirective,
    DeletedIconComponent,
    ParticipantIconComponent,
    UserIconComponent,
  ],
  template: `
    <app-participant-icon [item]="item()" />
    <app-user-icon
      size="pre-small"
      [imageUrl]="item().user?.avatars?.small_url"
      [name]="getFullUserName(item().user) || item().phone"
    />
    <span class="name" appCutText>{{ name() }}</span>
    @if (item().user?.is_me) {
      <app-basic-label><span text>me</span></app-basic-label>
    }
    @if (item().user?.is_deleted) {
      <app-deleted-icon tooltip="Former employee" />
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--space-s);
      min-width: 0;
    }
    .name {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    app-basic-label,
    app-deleted-icon {
      flex-shrink: 0;
    }
  `,
})
export class ParticipantItemComponent {
  readonly item = input.required<Participant>();

  /**
   * Templates can only reach members of the class, so the imported function needs a field.
   */
  protected readonly getFullUserName = getFullUserName;
  protected readonly name = computed(() => {
    const { user, phone } = this.item();
    // A user's name is used as it is, without falling back to the phone. The avatar differs: it
    // gets the raw, unformatted phone if the full name is empty.
    return user ? getFullUserName(user) : formatPhone(phone ?? '');
  });
}
