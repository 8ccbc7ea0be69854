/*
 * Draws one icon for each entry in `users` and lays the second over the bottom right corner of the
 * box. `iconSize` is passed to the icons and also set as the host's class, which picks the size of
 * the surrounding box.
 */
import { booleanAttribute, Component, input } from '@angular/core';
import { UserIconComponent } from '@data/people/user-icon.component';
import type { UserIconSize } from '@data/people/user-icon.model';

/** The overlapping avatars of two people in a call. */
@Component({
  selector: 'app-user-icon-double',
  imports: [UserIconComponent],
  template: `
    @for (user of users(); track $index) {
      <app-user-icon
        [class]="'avatar__' + $index"
        [class.transparent]="$first && firstTransparent()"
        [name]="user.name"
        [imageUrl]="user.avatarUrl"
        [size]="iconSize()"
        [outlined]="!$first"
      />
    }
  `,
  styles: `
    :host {
      position: relative;
      display: block;
      width: 32px;
      height: 32px;
    }
    :host(.small) {
      width: 40px;
      height: 40px;
    }
    :host(.pre-medium) {
      width: 48px;
      height: 48px;
    }
    .avatar__1 {
      position: absolute;
      right: 0;
      bottom: 0;
      z-index: 1;
    }
    .transparent {
      opacity: 0.6;
    }
  `,
  host: { '[class]': 'iconSize()' },
})
export class UserIconDoubleComponent {
  /**
   * Meant for two entries: `.avatar__1` alone is positioned, so a third icon would follow in the
   * normal flow. An empty list renders no icons.
   */
  readonly users = input<readonly { name: string; avatarUrl?: string }[]>([]);
  /**
   * 'small' gives a box of 40px and 'pre-medium' 48px; a size without its own host rule keeps
   * 32px.
   */
  readonly iconSize = input<UserIconSize>('small');
  readonly firstTransparent = input(false, { transform: booleanAttribute });
}
