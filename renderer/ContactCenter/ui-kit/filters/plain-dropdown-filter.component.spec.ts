/*
 * Drives the filter in a real browser, through inputs and clicks, to check when new ids replace
 * the draft selection in an open popup.
 */
import { TestBed } from '@angular/core/testing';
import { page } from 'vitest/browser';
import { PlainDropdownFilterComponent } from './plain-dropdown-filter.component';

it('an open popup keeps its selection when the caller sets the same ids again', async () => {
  const fixture = TestBed.createComponent(PlainDropdownFilterComponent);
  const setSelected = (ids: string[]) => fixture.componentRef.setInput('selectedIds', ids);
  fixture.componentRef.setInput('label', 'Queue');
  fixture.componentRef.setInput('items', [
    { id: 'sales', value: 'Sales' },
    { id: 'support', value: 'Support' },
    { id: 'billing', value: 'Billing' },
  ]);
  setSelected(['sales', 'support']);
  const events: unknown[] = [];
  fixture.componentInstance.applied.subscribe((ids) => events.push(['applied', ids]));
  fixture.componentInstance.changed.subscribe((ids) => events.push(['changed', ids]));
  await fixture.whenStable();

  const sales = page.getByRole('checkbox', { name: 'Sales' });
  await page.getByRole('button', { name: 'Queue' }).click();
  await sales.click();
  // The order differs but the set doesn't, so `appliedIds` keeps its old value and the draft stays
  // at `support`.
  setSelected(['support', 'sales']);
  await expect.element(sales).not.toBeChecked();
  // A different set resets the draft, so the earlier click on Sales is dropped.
  setSelected(['sales']);
  await expect.element(sales).toBeChecked();
  await page.getByRole('checkbox', { name: 'Billing' }).click();
  await page.getByRole('button', { name: 'Apply' }).click();
  // A `Set` keeps insertion order, so `billing` comes after `sales`.
  const ids = ['sales', 'billing'];
  await vi.waitFor(() =>
    expect(events).toEqual([
      ['applied', ids],
      ['changed', ids],
    ]),
  );
});
