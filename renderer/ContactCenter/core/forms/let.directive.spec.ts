/*
 * Renders the directive with both ways to name its variable and changes the value once. `let
 * value` reads the context's `$implicit`, and `as value` reads its `appLet`.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { LetDirective } from './let.directive';

@Component({
  imports: [LetDirective],
  template: `
    <p *appLet="name(); let value">{{ value ?? 'nobody' }}</p>
    <p *appLet="name() as value">{{ value ?? 'nobody' }}</p>
  `,
})
class GreetingComponent {
  readonly name = signal<string | undefined>(undefined);
}

it('declares a variable, even for an undefined value, and updates it without a new element', () => {
  const fixture = TestBed.createComponent(GreetingComponent);
  fixture.detectChanges();
  // The elements are looked up once. If the directive rendered new ones for "Ann", these would
  // still show "nobody".
  const paragraphs: HTMLElement[] = [...fixture.nativeElement.querySelectorAll('p')];
  const texts = () => paragraphs.map(({ textContent }) => textContent);
  expect(texts()).toEqual(['nobody', 'nobody']);
  fixture.componentInstance.name.set('Ann');
  fixture.detectChanges();
  expect(texts()).toEqual(['Ann', 'Ann']);
});
