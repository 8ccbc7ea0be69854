/*
 * Shows the small and medium inline loaders, each in the default and accent variants, and the
 * panel loader with and without enableCancel.
 */
import { Component } from '@angular/core';
import {
  InlineLoaderMediumComponent,
  InlineLoaderSComponent,
} from '@ui-kit/loaders/inline-loader.component';
import { PanelLoaderComponent } from '@ui-kit/loaders/panel-loader.component';

/**
 * The host sets --inline-loader-color because custom properties inherit into child components,
 * whereas the scoped selectors here can't match elements inside a loader's own template. The
 * margin on app-panel-loader works since that host element belongs to this template.
 */
@Component({
  selector: 'app-loaders-demo',
  imports: [InlineLoaderMediumComponent, InlineLoaderSComponent, PanelLoaderComponent],
  template: `
    <h2>Loaders</h2>
    <h3>Inline</h3>
    <ul>
      <li>Small: <app-inline-loader-s /></li>
      <li>Small Accent: <app-inline-loader-s variant="accent" /></li>
      <li>Medium: <app-inline-loader-m /></li>
      <li>Medium Accent: <app-inline-loader-m variant="accent" /></li>
    </ul>
    <h3>Panel</h3>
    <app-panel-loader message="Loading something" />
    <app-panel-loader enableCancel message="Doing something but it can be canceled" />
  `,
  styles: `
    :host {
      --inline-loader-color: var(--color-primary-230);
    }
    li {
      display: flex;
      align-items: center;
      gap: 8px;
    }
    app-panel-loader {
      margin-bottom: 16px;
      border-radius: 8px;
    }
  `,
})
export class LoadersDemoComponent {}
