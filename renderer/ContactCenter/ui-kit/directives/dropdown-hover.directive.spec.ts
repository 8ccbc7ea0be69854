import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { MatMenu, MatMenuItem, MatMenuTrigger } from '@angular/material/menu';
import { page, userEvent } from 'vitest/browser';
import { DropdownHoverDirective, DropdownHoverHostDirective } from './dropdown-hover.directive';

@Component({
  imports: [
    DropdownHoverDirective,
    DropdownHoverHostDirective,
    MatMenu,
    MatMenuItem,
    MatMenuTrigger,
  ],
  template: `
    <input aria-label="Note" />
    <button
      #trigger="matMenuTrigger"
      #hoverHost="hoverHost"
      [matMenuTriggerFor]="menu"
      [appDropdownHoverHost]="trigger"
    >
      Reports
    </button>
    <mat-menu #menu>
      <div [appDropdownHover]="hoverHost">
        <button mat-menu-item (click)="chosen = chosen + 1">Export</button>
        <button mat-menu-item>Print</button>
      </div>
    </mat-menu>
  `,
})
class ReportsComponent {
  chosen = 0;
}

const note = page.getByRole('textbox', { name: 'Note' });
const trigger = page.getByRole('button', { name: 'Reports' });
const entry = page.getByRole('menuitem', { name: 'Export' });

it('leaves what is typed to its field while the pointer holds the menu open', async () => {
  const { componentInstance } = TestBed.createComponent(ReportsComponent);
  await note.click();
  await trigger.hover();
  await expect.element(entry).toBeVisible();
  await userEvent.keyboard('Print e ');
  await expect.element(note).toHaveValue('Print e ');
  expect(componentInstance.chosen).toBe(0);
  await userEvent.keyboard('{Escape}');
  await expect.element(entry).not.toBeInTheDocument();
  await expect.element(note).toHaveFocus();
});

it('takes the focus by a click, also once the pointer has opened it, and gives it back', async () => {
  TestBed.createComponent(ReportsComponent);
  await note.click();
  await trigger.hover();
  await expect.element(entry).toBeVisible();
  await trigger.click();
  await expect.element(entry).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await expect.element(trigger).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await expect.element(entry).toHaveFocus();
});
