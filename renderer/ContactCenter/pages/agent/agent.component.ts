import { Component } from '@angular/core';

@Component({
  selector: 'app-agent',
  template: `<h1>Interactions</h1>`,
  styles: `
    :host {
      display: block;
      height: 100%;
      padding: var(--space-xl);
      background: var(--surface);
    }
  `,
})
export class AgentComponent {}
