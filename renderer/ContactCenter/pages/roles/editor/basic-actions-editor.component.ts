import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import type { BasicAccess } from '@data/roles/role.model';
import type { Right } from '../permissions/option-area.model';
import { resultingBasicAction } from '../permissions/permission-actions.model';
import { SectionHeadingComponent } from '../permissions/section-heading.component';
import { type AccessChoice, AccessChoicesComponent } from './access-choices.component';
import { injectMayGrant } from './inject-may-grant';

/** Lets the user choose between "View & manage", "Only view" and "No access". */
@Component({
  selector: 'app-basic-actions-editor',
  imports: [AccessChoicesComponent, SectionHeadingComponent],
  template: `
    @if (header(); as header) {
      <app-section-heading [text]="header" [tooltip]="tooltip()" />
    }
    <app-access-choices
      [label]="header() || label()"
      [choices]="choices()"
      [chosen]="chosen()"
      (picked)="actionChanged.emit([$event])"
    />
  `,
  styles: `
    :host {
      display: grid;
      align-content: start;
      gap: var(--space-s);
    }
  `,
})
export class BasicActionsEditorComponent {
  readonly header = input<string>();
  readonly tooltip = input<string>();
  /** The accessible name of the choices if there is no `header`. */
  readonly label = input('');
  readonly actions = input.required<readonly BasicAccess[]>();
  readonly allowNoAccess = input(false, { transform: booleanAttribute });
  /**
   * The area that the rights apply to, such as "autodialer:lists". Users can only grant rights that
   * they have in this area. Without an area, users can grant everything.
   */
  readonly targetScope = input<string>();
  readonly actionChanged = output<BasicAccess[]>();

  private readonly mayGrant = injectMayGrant();
  protected readonly chosen = computed(() => resultingBasicAction(this.actions()));
  protected readonly choices = computed((): AccessChoice<BasicAccess>[] => {
    const scope = this.targetScope();
    const need = (action: string): Right[] => (scope ? [[action, scope]] : []);
    return [
      { value: 'edit', label: 'View & manage', allowed: this.mayGrant(...need('edit')) },
      { value: 'view', label: 'Only view', allowed: this.mayGrant(...need('view')) },
      ...(this.allowNoAccess()
        ? [{ value: 'none' as const, label: 'No access', allowed: true }]
        : []),
    ];
  });
}
