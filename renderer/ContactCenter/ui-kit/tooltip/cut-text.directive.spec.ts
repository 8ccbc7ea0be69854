/*
 * Hovers over five paragraphs, each 120 px wide, and compares the tooltips with the expected
 * texts. The paragraphs contain a text that fits, a long text with escaped markup, a text cut off
 * in a child element, an overlong input value and a password.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { CutTextDirective } from './cut-text.directive';

@Component({
  imports: [CutTextDirective],
  template: `
    <p appCutText>Nora</p>
    <p appCutText>Nora &lt;b&gt; of the second support team in Green Valley</p>
    <p appCutText><span>Employee</span> <span>Omar Okafor of the first support team</span></p>
    <p appCutText="Edit"><input value="nora.lindt.of.the.second.team@example.com" /></p>
    <p appCutText><input type="password" value="a secret that is longer than its field" /></p>
  `,
  styles: `
    p {
      display: flex;
      width: 120px;
      overflow: hidden;
      white-space: nowrap;
    }
    span {
      overflow: hidden;
    }
    input {
      width: 100%;
    }
  `,
})
class NamesComponent {}

it('shows the full text only if it is cut off, and never a password', async () => {
  const fixture = TestBed.createComponent(NamesComponent);
  await fixture.whenStable();
  const texts: (string | null)[] = [];
  // The tooltip's delay runs on `setTimeout`, so the test can skip it.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  for (const host of fixture.nativeElement.querySelectorAll('p')) {
    // Entering makes the directive measure the text, and the move then starts the tooltip's delay
    // of 1000 ms. Neither event is enough alone.
    host.dispatchEvent(new MouseEvent('mouseenter'));
    host.dispatchEvent(new MouseEvent('mousemove'));
    vi.advanceTimersByTime(1000);
    // The previous paragraph's bubble may still be fading out and must not be read here.
    const bubble = document.querySelector('app-tooltip:not(.leaving)');
    texts.push(bubble && bubble.textContent.trim().replace(/\s+/g, ' '));
    host.dispatchEvent(new MouseEvent('mouseleave'));
  }
  vi.useRealTimers();
  // `<b>` appears literally because the text is escaped. "Edit" is missing because it is only the
  // fallback for a text that fits.
  expect(texts).toEqual([
    null,
    'Nora <b> of the second support team in Green Valley',
    'Employee Omar Okafor of the first support team',
    'nora.lindt.of.the.second.team@example.com',
    null,
  ]);
});
