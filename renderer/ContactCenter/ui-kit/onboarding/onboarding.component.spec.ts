/*
 * Places a hint inside a settings title, as a parent would, and opens it by hovering the title
 * instead of the icon. The parent's `isHovered` signal goes to `showTooltip`, which opens and
 * closes the panel.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { WINDOW_CONFIG } from '@core/platform/window';
import { fake } from '@core/testing/fake';
import { page, userEvent } from 'vitest/browser';
import { OnboardingComponent } from './onboarding.component';

@Component({
  imports: [OnboardingComponent],
  template: `
    <input aria-label="Note" />
    <h5 (mouseenter)="isHovered.set(true)" (mouseleave)="isHovered.set(false)">
      Auto answer
      <app-onboarding text="Answers calls for you" [showTooltip]="isHovered()" />
      <input type="checkbox" aria-label="On" />
    </h5>
  `,
})
class SettingsComponent {
  protected readonly isHovered = signal(false);
}

it('a hint that opens when its title is hovered blocks neither typing nor clicks', async () => {
  // The hint has a text but no feature id, so it's shown without a configured hint or known
  // account limits.
  TestBed.configureTestingModule({
    providers: [
      fake(WINDOW_CONFIG, {}),
      { provide: ConfigStateQuery, useValue: { selectSignal: () => signal(undefined) } },
    ],
  });
  TestBed.createComponent(SettingsComponent);
  const note = page.getByRole('textbox', { name: 'Note' });
  const autoAnswer = page.getByRole('checkbox', { name: 'On' });
  const hint = page.getByText('Answers calls for you');
  // Takes the focus before the panel opens. If the panel took it away, the typed text wouldn't
  // reach this field.
  await note.click();
  await page.getByText('Auto answer').hover();
  await expect.element(hint).toBeVisible();
  await userEvent.keyboard('Call back');
  await expect.element(note).toHaveValue('Call back');
  await autoAnswer.click();
  await expect.element(autoAnswer).toBeChecked();
  // The field is outside the title, so the pointer leaves the title and the panel closes.
  await note.hover();
  await expect.element(hint).not.toBeInTheDocument();
});
