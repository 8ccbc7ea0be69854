import {
  afterRenderEffect,
  Component,
  computed,
  input,
  output,
  viewChild,
  viewChildren,
} from '@angular/core';
import { MatMenu, MatMenuContent, MatMenuItem } from '@angular/material/menu';
import { IconCheckComponent } from '@ui-kit/icons/icons.component';

export type Choice<Id extends string> = { id: Id; label: string; testId?: string };

/** The padding on each side of Angular Material's menu panel, as set in `_material.scss`. */
const menuPaddingPx = 4;

/**
 * A menu in which the user chooses one entry. When the menu opens, the chosen entry has the focus.
 * If this menu is inside another menu, choosing an entry doesn't close the outer menu.
 */
@Component({
  selector: 'app-choice-menu',
  imports: [IconCheckComponent, MatMenu, MatMenuContent, MatMenuItem],
  template: `
    <mat-menu class="light">
      <ng-template matMenuContent>
        <div
          class="list"
          tabindex="-1"
          [style.width.px]="listWidth()"
          [attr.id-test]="listTestId()"
          (click)="close($event)"
          (keydown.tab)="close($event)"
        >
          @for (choice of choices(); track choice.id) {
            <button
              mat-menu-item
              [class.selected]="choice.id === chosenId()"
              [attr.id-test]="choice.testId"
              (click)="chosen.emit(choice.id)"
            >
              <span class="choice">
                {{ choice.label }}
                @if (choice.id === chosenId()) {
                  <app-icon-check class="icon--16px" />
                }
              </span>
            </button>
          }
        </div>
      </ng-template>
    </mat-menu>
  `,
  styles: `
    .list {
      position: relative;
      max-width: 100%;
      max-height: 320px;
      overflow-y: auto;
    }
    .selected {
      scroll-margin-top: 15px;
    }
    .choice {
      display: flex;
      align-items: center;
      justify-content: space-between;
    }
  `,
})
export class ChoiceMenuComponent<Id extends string> {
  readonly choices = input.required<readonly Choice<Id>[]>();
  readonly chosenId = input<Id | null>();
  /** The width of the panel in px. */
  readonly width = input.required<number>();
  readonly listTestId = input<string>();
  readonly chosen = output<Id>();

  /** Bind this menu to `matMenuTriggerFor` on the button that opens it. */
  readonly menu = viewChild.required(MatMenu);
  private readonly items = viewChildren(MatMenuItem);
  protected readonly listWidth = computed(() => this.width() - 2 * menuPaddingPx);

  constructor() {
    afterRenderEffect({
      // Focuses the chosen entry before the menu can focus its first entry.
      write: () => {
        const item = this.items().find((item) => item._getHostElement().matches('.selected'));
        item?.focus();
        item?._getHostElement().scrollIntoView();
      },
    });
  }

  protected close(event: Event): void {
    event.stopPropagation();
    this.menu().closed.emit();
  }
}
