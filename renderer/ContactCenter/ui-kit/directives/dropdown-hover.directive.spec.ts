/*
 * Drives a real Material menu with pointer and keyboard to test both ways of opening it. Hovering
 * must leave the focus and typed text where they are, while a click or Enter must move the focus
 * into the menu. The trigger and the menu's content share one host directive, which tracks whether
 * the pointer is over either of them.
 */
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

it('typed text goes to the focused field while a menu is open on hover', async () => {
  const { componentInstance } = TestBed.createComponent(ReportsComponent);
  await note.click();
  await trigger.hover();
  await expect.element(entry).toBeVisible();
  // These keys would matter to a menu with its usual keyboard handling: the letters match entries,
  // and a space would press a focused one.
  await userEvent.keyboard('Print e ');
  await expect.element(note).toHaveValue('Print e ');
  expect(componentInstance.chosen).toBe(0);
  await userEvent.keyboard('{Escape}');
  await expect.element(entry).not.toBeInTheDocument();
  await expect.element(note).toHaveFocus();
});

it('a click moves the focus into the menu, even if hovering has opened it, and Escape moves it back', async () => {
  TestBed.createComponent(ReportsComponent);
  await note.click();
  await trigger.hover();
  await expect.element(entry).toBeVisible();
  // The directive replaces `toggleMenu`, so this click focuses the first entry instead of closing
  // the open menu. It also turns `restoreFocus` back on, which the Escape below relies on.
  await trigger.click();
  await expect.element(entry).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await expect.element(trigger).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await expect.element(entry).toHaveFocus();
});

it('a menu closes when the pointer leaves it, also after an entry has been chosen', async () => {
  TestBed.createComponent(ReportsComponent);
  await trigger.hover();
  await entry.click();
  await expect.element(entry).not.toBeInTheDocument();
  await trigger.hover();
  await expect.element(entry).toBeVisible();
  // The chosen entry vanished under the pointer without a `mouseleave`. If `isOverMenu` were still
  // true from then, the menu would stay open here.
  await note.hover();
  await expect.element(entry).not.toBeInTheDocument();
});
