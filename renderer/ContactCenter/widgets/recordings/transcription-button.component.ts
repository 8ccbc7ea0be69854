/*
 * Shows a button that opens a menu with a text above it, and swaps its icon and label while the
 * menu is open. The menu trigger holds the open state, so the template and open() both work on
 * that one trigger, and a parent follows it through the two outputs. The text is lazy menu
 * content, so it is first rendered when the menu opens. While the menu is closed, a search term
 * adds a search icon beside the button.
 */
import { Component, input, output, viewChild } from '@angular/core';
import { MatMenu, MatMenuContent, MatMenuTrigger } from '@angular/material/menu';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import {
  IconCloseComponent,
  IconSearchComponent,
  IconTranscriptionComponent,
} from '@ui-kit/icons/icons.component';
import { PopupBodyDirective } from '@ui-kit/popup/popup-body.directive';
import { SearchHighlightDirective } from '@ui-kit/search/search-highlight.directive';

@Component({
  selector: 'app-transcription-button',
  imports: [
    IconCloseComponent,
    IconLabelDirective,
    IconSearchComponent,
    IconTranscriptionComponent,
    MatMenu,
    MatMenuContent,
    MatMenuTrigger,
    PopupBodyDirective,
    SearchHighlightDirective,
    TertiaryButtonComponent,
  ],
  template: `
    <button
      app-tertiary-button
      type="button"
      appearance="stroke"
      #trigger="matMenuTrigger"
      [theme]="buttonTheme()"
      [isActive]="trigger.menuOpen"
      [appIconLabel]="trigger.menuOpen ? 'Close transcription' : 'Read transcription'"
      [matMenuTriggerFor]="menu"
      (menuOpened)="opened.emit()"
      (menuClosed)="closed.emit()"
    >
      @if (trigger.menuOpen) {
        <app-icon-close />
      } @else {
        <app-icon-transcription />
      }
    </button>
    @if (search() && !trigger.menuOpen) {
      <app-icon-search class="found" />
    }
    <mat-menu
      #menu
      yPosition="above"
      [hasBackdrop]="false"
      [class]="'transcription-menu ' + menuTheme()"
    >
      <ng-template matMenuContent>
        <p appPopupBody class="text" tabindex="-1" [appSearchHighlight]="search()">
          {{ text() }}
        </p>
      </ng-template>
    </mat-menu>
  `,
  styleUrl: './transcription-button.component.scss',
})
export class TranscriptionButtonComponent {
  readonly text = input.required<string>();
  readonly search = input('');
  readonly buttonTheme = input<'light' | 'dark'>('light');
  readonly menuTheme = input<'light' | 'dark'>('dark');

  readonly opened = output();
  readonly closed = output();

  /**
   * Finds the trigger directive on the button by its class. The query is required, so reading it
   * before the view is created throws.
   */
  private readonly trigger = viewChild.required(MatMenuTrigger);

  /**
   * Call this only after the view exists, not from a constructor. It uses the same trigger as a
   * click, so `opened` is emitted as well.
   */
  open(): void {
    this.trigger().openMenu();
  }
}
