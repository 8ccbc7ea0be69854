/*
 * Draws a menu entry as a router link. It counts as selected if the entry says so or if the router
 * finds the link active, and the same condition drives both the link's class and the label's
 * colors. Entries without `isSelected` thus depend on the router alone.
 */
import { Component, input } from '@angular/core';
import { RouterLink, RouterLinkActive } from '@angular/router';
import { HeaderLabelComponent } from './header-label.component';
import type { HeaderEntry } from './header-menu.model';

/** An entry of the main menu that links to a page. */
@Component({
  selector: 'app-header-item',
  imports: [HeaderLabelComponent, RouterLink, RouterLinkActive],
  template: `
    <a
      class="entry"
      ariaCurrentWhenActive="page"
      #active="routerLinkActive"
      routerLinkActive
      [class.selected]="entry().isSelected || active.isActive"
      [routerLink]="entry().link"
      [attr.id-test]="entry().testId"
    >
      <app-header-label [entry]="entry()" [isSelected]="entry().isSelected || active.isActive" />
    </a>
  `,
  styleUrl: './header-entry.scss',
})
export class HeaderItemComponent {
  readonly entry = input.required<HeaderEntry>();
}
