/*
 * Renders samples of buttons, icon labels and slide toggles for a demo page. The markup sits in a
 * separate template, so the class keeps just two signals as local state, and nothing is saved or
 * sent.
 */
import { Component, signal } from '@angular/core';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import { IconHeadsetComponent } from '@data/roles/icons/role-icons.component';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import {
  IconEyeComponent,
  IconMoreComponent,
  IconPhoneComponent,
  IconSignOutComponent,
} from '@ui-kit/icons/icons.component';

@Component({
  selector: 'app-buttons-demo',
  imports: [
    IconEyeComponent,
    IconHeadsetComponent,
    IconLabelDirective,
    IconMoreComponent,
    IconPhoneComponent,
    IconSignOutComponent,
    MatSlideToggle,
  ],
  templateUrl: './buttons-demo.component.html',
  styles: `
    .black {
      background: black;
    }
  `,
})
export class ButtonsDemoComponent {
  protected readonly slideDisabled = signal(false);
  /**
   * Separate from slideDisabled, so that changing one signal leaves the other as it is.
   */
  protected readonly toggleButtonSelected = signal(false);
}
