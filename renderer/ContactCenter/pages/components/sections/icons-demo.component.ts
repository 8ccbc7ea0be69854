/*
 * Shows icons in the forms the UI kit offers, together with icon badges and progress checks. The
 * page is static: the class is empty, and the attributes in the template choose each variant.
 */
import { Component } from '@angular/core';
import { IconBadgeComponent } from '@ui-kit/badges/icon-badge.component';
import { ProgressCheckComponent } from '@ui-kit/badges/progress-check.component';
import {
  IconColumnsComponent,
  IconEyeComponent,
  IconMoreHorizontalComponent,
  IconPencilComponent,
  IconReorderComponent,
  IconRocketComponent,
  IconSearchComponent,
} from '@ui-kit/icons/icons.component';

/**
 * The event icons are bare elements with a CSS class, and this component has no styles of its own,
 * so they depend on a global stylesheet. The others are components and have to be listed in
 * imports, or the template doesn't compile. The pencil appears twice to compare the default with
 * the filled type, and the badges take their icon as projected content, so another icon can be put
 * inside without changing the badge.
 */
@Component({
  selector: 'app-icons-demo',
  imports: [
    IconBadgeComponent,
    IconColumnsComponent,
    IconEyeComponent,
    IconMoreHorizontalComponent,
    IconPencilComponent,
    IconReorderComponent,
    IconRocketComponent,
    IconSearchComponent,
    ProgressCheckComponent,
  ],
  template: `
    <h2>Icons</h2>
    <h3>Icons events</h3>
    <div class="demo-panel light">
      <i class="icon-event-inbound"></i>
      <i class="icon-event-inbound-hold"></i>
      <i class="icon-event-outbound"></i>
      <i class="icon-event-outbound-hold"></i>
    </div>
    <h3>Component Icons</h3>
    <div class="demo-panel light">
      <app-icon-pencil class="icon--16px" />
      <app-icon-pencil class="icon--16px icon-color--accent-150" type="filled" />
      <app-icon-reorder class="icon--16px" />
      <app-icon-search class="icon--16px" />
      <app-icon-columns class="icon--16px" />
      <app-icon-more-horizontal class="icon--16px" />
      <app-icon-rocket class="icon--16px icon-color--accent-150" />
      <app-icon-eye class="icon--16px" />
      <app-icon-badge color="dark"><app-icon-eye /></app-icon-badge>
      <app-icon-badge color="light"><app-icon-eye /></app-icon-badge>
    </div>
    <h3>Proggress Icons</h3>
    <div class="demo-panel light">
      <app-progress-check progress="none" />
      <app-progress-check progress="partial" />
      <app-progress-check progress="full" />
    </div>
  `,
})
export class IconsDemoComponent {}
