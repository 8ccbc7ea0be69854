import { NgComponentOutlet } from '@angular/common';
import { Component, reflectComponentType, type Type } from '@angular/core';
import { IconsModule } from '@ui-kit/icons/icons.component';

const icons = IconsModule.map((component: Type<unknown>) => {
  const mirror = reflectComponentType(component);
  return {
    component,
    name: mirror?.selector.replace('app-icon-', ''),
    types: mirror?.inputs.some(({ templateName }) => templateName === 'type')
      ? [{ type: 'linear' }, { type: 'filled' }]
      : [{}],
  };
});

@Component({
  selector: 'app-all-icons-demo',
  imports: [NgComponentOutlet],
  template: `
    <h2>All icons</h2>
    @for (theme of ['light', 'dark']; track theme) {
      <div class="demo-panel" [class]="theme">
        @for (icon of icons; track icon.component) {
          <figure>
            @for (inputs of icon.types; track inputs) {
              <span class="own"
                ><ng-container *ngComponentOutlet="icon.component; inputs: inputs"
              /></span>
              <span class="large"
                ><ng-container *ngComponentOutlet="icon.component; inputs: inputs"
              /></span>
            }
            <figcaption>{{ icon.name }}</figcaption>
          </figure>
        }
      </div>
    }
  `,
  styles: `
    .demo-panel {
      display: grid;
      grid-template-columns: repeat(auto-fill, 128px);
      fill: currentColor;
    }
    figure {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 8px;
    }
    .large {
      width: 24px;
      height: 24px;
    }
    figcaption {
      width: 100%;
      color: var(--text-muted);
      font: var(--text-small);
    }
  `,
})
export class AllIconsDemoComponent {
  protected readonly icons = icons;
}
