/*
 * Wraps a Material menu so that several demo pages can attach the same sample entries to their own
 * triggers. The inputs choose the theme and the content, and a page reads the inner menu through
 * the menu signal to hand it to a trigger or a dropdown input.
 */
import { Component, input, viewChild } from '@angular/core';
import { MatMenu, MatMenuItem } from '@angular/material/menu';
import { IconCheckComponent } from '@ui-kit/icons/icons.component';
import { UserIconComponent } from '@data/people/user-icon.component';

/** A menu for the demo pages. It lists either options or people. */
@Component({
  selector: 'app-demo-menu',
  imports: [IconCheckComponent, MatMenu, MatMenuItem, UserIconComponent],
  template: `
    <mat-menu [class]="theme()">
      @if (content() === 'people') {
        <p class="notice">8 members</p>
        @for (person of people; track $index) {
          <button mat-menu-item [class.selected]="$last">
            <span class="row">
              <app-user-icon
                size="pre-small"
                [name]="person.name"
                [imageUrl]="person.imageUrl"
                [dark]="theme() === 'dark'"
              />
              <span>{{ person.name }}</span>
            </span>
          </button>
          @if ($index === 1) {
            <hr />
          }
        }
      } @else {
        @for (option of options; track $index) {
          <button mat-menu-item [class.selected]="[2, 4, 6].includes($index)">
            <span class="row">
              <span>{{ option }}</span>
              @if ([2, 4].includes($index)) {
                <app-icon-check class="icon--24px" />
              }
            </span>
          </button>
          @if ($index === 1) {
            <hr />
          }
        }
      }
    </mat-menu>
  `,
  styles: `
    .notice {
      padding: 4px 8px;
      color: var(--text-muted);
      font: var(--text-small);
    }
    .row {
      display: flex;
      gap: 8px;
      align-items: center;
      max-width: 240px;

      > span {
        overflow: hidden;
        text-overflow: ellipsis;
        white-space: nowrap;
      }
    }
    app-icon-check {
      margin: -4px 0 -4px auto;
    }
  `,
})
export class DemoMenuComponent {
  readonly theme = input<'light' | 'dark'>('light');
  /**
   * Anything but 'people' falls to the template's else branch and lists the options.
   */
  readonly content = input<'options' | 'people'>('options');
  /**
   * Public, because the host page needs the MatMenu itself. The query is required, so reading it
   * before this component's view exists throws.
   */
  readonly menu = viewChild.required(MatMenu);

  /**
   * Repeats three labels three times, which makes nine entries. Labels therefore occur more than
   * once, and the template has to track by index. Entries 2, 4 and 6 are marked as selected, but
   * just 2 and 4 get a check icon.
   */
  protected readonly options = [1, 2, 3].flatMap(() => [
    'First Option',
    'Second Option',
    'Third longest Option Option',
  ]);
  /**
   * Covers people with and without an image. The last one is shown as selected, and its long name
   * exceeds the 240px row and ends in an ellipsis.
   */
  protected readonly people = [
    { name: 'Ann Weaver', imageUrl: null },
    { name: 'Omar Okafor', imageUrl: null },
    { name: 'Julia Lindt', imageUrl: null },
    { name: 'Marek Duarte', imageUrl: 'assets/images/art/onboarding-welcome.svg' },
    { name: 'Marek Duarte of the second support team in Green Valley', imageUrl: null },
  ];
}
