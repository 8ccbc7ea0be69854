/*
 * Drives the access editor through its visible controls and checks what it emits and in which
 * order. `openEditor` records both outputs in one array: a boolean comes from `selectAll`, and a
 * number is how many options had calls ticked when `selection` fired. Sharing the array is what
 * lets a test prove that the switch reports before the selection does.
 */
import { TestBed } from '@angular/core/testing';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { fake } from '@core/testing/fake';
import { page } from 'vitest/browser';
import { AccessEditorComponent } from './access-editor.component';
import type { BusinessNumberAccessOption } from './number-access.model';

const createOption = (label: string): BusinessNumberAccessOption => ({
  number: `+1512555${label}`,
  label,
  outgoing_calls_available: true,
  outgoing_calls: true,
  messages_available: true,
  messages: true,
});

function openEditor(inputs: Record<string, unknown>) {
  const events: string[] = [];
  const analytics = { sendEvent: (name: string) => events.push(name) };
  TestBed.configureTestingModule({ providers: [fake(AnalyticsService, analytics)] });
  const fixture = TestBed.createComponent(AccessEditorComponent);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  const emitted: unknown[] = [];
  fixture.componentInstance.selectAll.subscribe((isOn) => emitted.push(isOn));
  // The count is taken at once because the editor changes the options in place; a stored array
  // would show later choices too.
  fixture.componentInstance.selection.subscribe((options) =>
    emitted.push(options.filter((option) => option.outgoing_calls).length),
  );
  return { events, emitted };
}

it('clearing a checkbox first switches off the selection of new numbers, then emits the change', async () => {
  const options = [createOption('0100'), createOption('0200')];
  const { emitted } = openEditor({ options, showSelectAllToggle: true, selectAllInitial: true });
  const toggle = page.getByRole('switch', { name: 'Automatically select new numbers' });
  await expect.element(toggle).toBeChecked();
  await expect.element(page.getByRole('button', { name: 'Apply' })).toBeDisabled();
  await page.getByRole('checkbox', { name: 'Outgoing calls: 0100' }).click();
  // One of the two numbers still has calls ticked, hence the 1 after the switch's false.
  expect(emitted).toEqual([false, 1]);
  await expect.element(toggle).toBeDisabled();
  await expect.element(page.getByRole('button', { name: 'Apply' })).toBeEnabled();
});

it('ticking the checkbox again switches the selection of new numbers back on', async () => {
  // Its messages are ticked but can't be changed. The switch still comes back on, because that
  // step needs every box ticked, not every box editable.
  const restrictedOption = { ...createOption('0200'), messages_available: false };
  const options = [createOption('0100'), restrictedOption];
  const { emitted } = openEditor({ options, showSelectAllToggle: true, selectAllInitial: true });
  const box = page.getByRole('checkbox', { name: 'Outgoing calls: 0100' });
  await box.click();
  await box.click();
  expect(emitted).toEqual([false, 1, true, 2]);
});

it('the checkbox of a column also changes the numbers that the search hides', async () => {
  const options = [createOption('0100'), createOption('0200'), createOption('0300')];
  const { emitted, events } = openEditor({ options });
  await page.getByRole('searchbox').fill('0200');
  // Waits until the search has taken effect, so that the click below happens with two numbers
  // hidden.
  await expect.element(page.getByText('1 of 3')).toBeVisible();
  // Without `exact`, the name would also match the row checkbox "Outgoing calls: 0200".
  await page.getByRole('checkbox', { name: 'Outgoing calls', exact: true }).click();
  // All three were ticked, so the click clears them all and the count drops to 0, not 2.
  expect(emitted).toEqual([0]);
  expect(events).toEqual(['Deselect_All_BN_Calls']);
});

it('locked rights cannot be changed', async () => {
  openEditor({ options: [createOption('0100')], locked: true, showSelectAllToggle: true });
  for (const name of ['Outgoing calls: 0100', 'Outgoing calls', 'Messages']) {
    await expect.element(page.getByRole('checkbox', { name, exact: true })).toBeDisabled();
  }
  await expect.element(page.getByRole('switch')).toBeDisabled();
});
