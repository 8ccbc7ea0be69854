import { NgComponentOutlet } from '@angular/common';
import {
  Component,
  computed,
  inject,
  input,
  reflectComponentType,
  type Type,
  ViewEncapsulation,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, RouterLink, RouterLinkActive } from '@angular/router';

/**
 * The layout of the demo pages "Tour" and "States". With `?section=buttons` in the URL, the page
 * shows only `app-buttons-demo`, for example for a screenshot or a test.
 */
@Component({
  selector: 'app-demo-page',
  imports: [NgComponentOutlet, RouterLink, RouterLinkActive],
  templateUrl: './demo-page.component.html',
  styleUrl: './demo-page.component.scss',
  // The sections use classes from this style sheet, for example `demo-panel`.
  encapsulation: ViewEncapsulation.None,
})
export class DemoPageComponent {
  readonly heading = input.required<string>();
  readonly sections = input.required<readonly Type<unknown>[]>();

  private readonly parameters = toSignal(inject(ActivatedRoute).queryParamMap);
  protected readonly chosenSection = computed(() => this.parameters()?.get('section'));
  protected readonly shownSections = computed(() => {
    const sectionName = this.chosenSection();
    if (!sectionName) return this.sections();
    const selector = `app-${sectionName}-demo`;
    return this.sections().filter(
      (section) => reflectComponentType(section)?.selector === selector,
    );
  });
}
