import { booleanAttribute, Component, input } from '@angular/core';
import { ProgressCheckComponent } from '@ui-kit/badges/progress-check.component';
import { SectionHeadingComponent } from './section-heading.component';
import type { PermissionProgress } from './permission-actions.model';

/** A section of role permissions with a heading, for the role viewer and the role editor. */
@Component({
  selector: 'app-role-actions-section',
  imports: [ProgressCheckComponent, SectionHeadingComponent],
  template: `
    <header>
      @if (showProgress()) {
        <app-progress-check [progress]="progress()" />
      }
      <app-section-heading [text]="header()" [tooltip]="tooltip()" />
    </header>
    <div class="content"><ng-content /></div>
  `,
  styleUrl: './role-actions-section.component.scss',
  host: { '[class]': 'viewMode()', '[class.with-progress]': 'showProgress()' },
})
export class RoleActionsSectionComponent {
  readonly header = input.required<string>();
  /** An explanation of the section, as HTML. */
  readonly tooltip = input<string>();
  readonly progress = input<PermissionProgress>('none');
  readonly showProgress = input(true, { transform: booleanAttribute });
  /** "wrapped" leaves the section's border and columns to the parent component. */
  readonly viewMode = input<'not-wrapped' | 'wrapped'>('not-wrapped');
}
