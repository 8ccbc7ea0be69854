/*
 * Draws the shared content of a menu entry in a fixed order: the text, whatever the parent
 * projects, the icon for external pages and the hint. Both icons depend on optional fields, so a
 * plain entry shows only its text.
 */
import { Component, input } from '@angular/core';
import { IconExternalLinkComponent } from '@ui-kit/icons/icons.component';
import { OnboardingComponent } from '@ui-kit/onboarding/onboarding.component';
import type { HeaderEntry } from './header-menu.model';

/** The label of a menu entry, followed by the projected content and the icons of the entry. */
@Component({
  selector: 'app-header-label',
  imports: [IconExternalLinkComponent, OnboardingComponent],
  template: `
    {{ entry().label }}
    <ng-content />
    @if (entry().isExternal) {
      <app-icon-external-link class="icon--16px" type="filled" />
    }
    @if (entry().hint; as hint) {
      <app-onboarding
        class="size-16"
        [class.color-accent]="isSelected()"
        [class.color-dark]="!isSelected()"
        [title]="hint.title"
        [text]="hint.text"
      />
    }
  `,
  styles: `
    :host {
      display: inline-flex;
      align-items: center;
      gap: var(--space-xs);
    }
  `,
})
export class HeaderLabelComponent {
  readonly entry = input.required<HeaderEntry>();
  /**
   * Affects only the color of the hint icon. It defaults to false, so a parent that omits it gets
   * the dark variant.
   */
  readonly isSelected = input(false);
}
