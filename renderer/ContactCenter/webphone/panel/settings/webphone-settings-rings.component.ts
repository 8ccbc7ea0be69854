/*
 * Adapts ringtones to the general choice list and turns the chosen id back into the ringtone for
 * the parent.
 */
import { Component, computed, input, output } from '@angular/core';
import type { Ringtone } from '../../state/ringtone.model';
import { WebphoneChoiceListComponent } from '../choice-list/webphone-choice-list.component';

@Component({
  selector: 'app-webphone-settings-rings',
  imports: [WebphoneChoiceListComponent],
  template: `
    <app-webphone-choice-list
      [choices]="choices()"
      [chosenId]="activeRing()?.name"
      (chosen)="select($event)"
    />
  `,
})
export class WebphoneSettingsRingsComponent {
  /**
   * Optional, so the list can also be shown with nothing chosen.
   */
  readonly activeRing = input<Ringtone>();
  readonly rings = input.required<readonly Ringtone[]>();
  readonly selectRing = output<Ringtone>();

  /**
   * The name serves as the id too, so names must be unique: `select` returns the first match.
   */
  protected readonly choices = computed(() =>
    this.rings().map(({ name }) => ({ id: name, title: name })),
  );

  protected select(id: string): void {
    const ring = this.rings().find(({ name }) => name === id);
    if (ring) this.selectRing.emit(ring);
  }
}
