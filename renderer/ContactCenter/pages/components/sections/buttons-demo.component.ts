import { Component, signal } from '@angular/core';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import { MatTooltip } from '@angular/material/tooltip';
import {
  IconEyeComponent,
  IconMoreComponent,
  IconPhoneComponent,
} from '@ui-kit/icons/icons.component';

@Component({
  selector: 'app-buttons-demo',
  imports: [IconEyeComponent, IconMoreComponent, IconPhoneComponent, MatSlideToggle, MatTooltip],
  templateUrl: './buttons-demo.component.html',
})
export class ButtonsDemoComponent {
  protected readonly slideDisabled = signal(false);
  protected readonly toggleButtonSelected = signal(false);
}
