/*
 * Supplies the variants for a page of chevrons, tertiary buttons and icon badges. The constant
 * lists describe the themes, appearances and colors to show, and the one changing value is the
 * chevron's direction, which `turn` moves a quarter turn clockwise.
 */
import { Component, signal } from '@angular/core';
import { DeletedIconComponent } from '@ui-kit/badges/deleted-icon.component';
import { IconBadgeComponent } from '@ui-kit/badges/icon-badge.component';
import { ChevronComponent, type ChevronDirection } from '@ui-kit/buttons/chevron.component';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import { IconEyeComponent, IconPencilComponent } from '@ui-kit/icons/icons.component';

const directions: ChevronDirection[] = ['up', 'right', 'down', 'left'];

@Component({
  selector: 'app-small-buttons-demo',
  imports: [
    ChevronComponent,
    DeletedIconComponent,
    IconBadgeComponent,
    IconEyeComponent,
    IconPencilComponent,
    TertiaryButtonComponent,
  ],
  templateUrl: './small-buttons-demo.component.html',
  styles: `
    .demo-panel.light {
      --app-chevron-border-color: var(--color-primary-100);
    }
  `,
})
export class SmallButtonsDemoComponent {
  protected readonly themes = ['light', 'dark'] as const;
  protected readonly appearances = ['default', 'stroke', 'fill'] as const;
  protected readonly colors = ['grey-light', 'accent', 'dark', 'light'] as const;
  protected readonly direction = signal<ChevronDirection>('up');

  protected turn(): void {
    // From 'left' at index 3 the sum is 4, and 4 % 4 gives 0, which is 'up' again. The order of
    // `directions` defines the turn.
    const next = (directions.indexOf(this.direction()) + 1) % directions.length;
    // `next` lies between 0 and 3, so the fallback merely satisfies the type of an indexed read.
    this.direction.set(directions[next] ?? 'up');
  }
}
