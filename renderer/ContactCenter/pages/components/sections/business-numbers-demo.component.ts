import { Component, signal } from '@angular/core';
import {
  AccessEditorComponent,
  type AccessEditorState,
} from '@data/business-numbers/access-editor/access-editor.component';
import type { BusinessNumberAccessOption } from '@data/business-numbers/access-editor/number-access.model';
import { BusinessNumberItemComponent } from '@data/business-numbers/business-number-item.component';
import { TooltipConfigToken } from '@ui-kit/tooltip/tooltip.directive';
import { createNumber } from '../demo-directory';

type Access = 'given' | 'fixed' | 'open';

/** "open" is an unchecked checkbox, "given" a checked one, and "fixed" a checked, disabled one. */
const createOption = (
  label: string,
  calls: Access,
  messages: Access,
  index: number,
): BusinessNumberAccessOption => ({
  number: `+1555010${String(100 + index)}`,
  label,
  outgoing_calls: calls !== 'open',
  outgoing_calls_available: calls !== 'fixed',
  messages: messages !== 'open',
  messages_available: messages !== 'fixed',
});

const numbers: [label: string, calls: Access, messages: Access][] = [
  ['Custom label', 'given', 'given'],
  ['Awesome number', 'fixed', 'fixed'],
  ['', 'open', 'open'],
  ['Support office', 'given', 'given'],
  ['Pizza delivery', 'open', 'open'],
  ['Lagmon delivery', 'given', 'given'],
  ['Tier 2 support', 'given', 'fixed'],
  ['Support office', 'fixed', 'fixed'],
  ['Pizza delivery', 'open', 'open'],
  ['Messages not available', 'fixed', 'fixed'],
  ['Tier 2 support', 'given', 'given'],
];
const states = ['no-access', 'default', 'no-phones', 'loading'] as const;

@Component({
  selector: 'app-business-numbers-demo',
  imports: [AccessEditorComponent, BusinessNumberItemComponent],
  providers: [{ provide: TooltipConfigToken, useValue: { showDelay: 1000 } }],
  template: `
    <h2>Business Numbers Widgets</h2>
    <h3>Business number component</h3>
    <div class="demo-panel light column">
      <app-business-number-item [businessNumber]="number" />
      <app-business-number-item wide [businessNumber]="number" />
      <app-business-number-item accentLabel wide [businessNumber]="number" />
    </div>
    <h3>Access editor</h3>
    <app-access-editor
      showViewEditableToggle
      [options]="options"
      [state]="state()"
      (selection)="log('on selection = ', $event)"
      (selectAll)="log('select all =', $event)"
    />
    <button type="button" class="secondary" (click)="switchState()">Switch state</button>
  `,
  styles: `
    app-access-editor {
      width: 720px;
      max-width: 100%;
      margin-bottom: 16px;
    }
  `,
})
export class BusinessNumbersDemoComponent {
  protected readonly number = createNumber('+15550100142', 'My Number 1');
  protected readonly options = numbers.map((number, index) => createOption(...number, index));
  protected readonly state = signal<AccessEditorState>('default');

  protected switchState(): void {
    const next = states.indexOf(this.state()) + 1;
    this.state.set(states[next % states.length] ?? 'default');
  }

  protected log(text: string, value: unknown): void {
    console.log(text, value);
  }
}
