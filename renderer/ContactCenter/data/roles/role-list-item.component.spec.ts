/*
 * Checks in a real layout that the row's tooltip appears and disappears with the length of the
 * name. The test needs a browser engine that measures text, since the component compares element
 * widths.
 */
import { TestBed } from '@angular/core/testing';
import { MatTooltip } from '@angular/material/tooltip';
import { By } from '@angular/platform-browser';
import { RoleListItemComponent } from './role-list-item.component';

it('shows the full name in a tooltip only if it is cut off in the row', async () => {
  const fixture = TestBed.createComponent(RoleListItemComponent);
  fixture.nativeElement.style.width = '200px';
  const tooltip = () =>
    fixture.debugElement.query(By.directive(MatTooltip)).injector.get(MatTooltip);
  const showRole = async (name: string) => {
    fixture.componentRef.setInput('role', { id: '5', name, isDefault: false, isSupervisor: false });
    await fixture.whenStable();
    return tooltip().message;
  };
  expect(await showRole('Sales')).toBe('');
  const longName = 'Night shift of the second-level support';
  expect(await showRole(longName)).toBe(longName);
  // Going back to the short name proves that an earlier tooltip is cleared.
  expect(await showRole('Sales')).toBe('');
});
