/*
 * Models a menu as a list of items that can be described as plain data and clicked by label,
 * without drawing anything.
 */
import type { MenuItemConstructorOptions } from 'electron';

type Item = Pick<MenuItemConstructorOptions, 'label' | 'type' | 'click' | 'enabled' | 'checked'>;

export class Menu {
  readonly items: Item[];

  private constructor(items: Item[]) {
    this.items = items;
  }

  static buildFromTemplate(template: MenuItemConstructorOptions[]): Menu {
    // Items are enabled unless the template says otherwise. They are copies, so toggling a
    // checkbox leaves the template unchanged.
    return new Menu(template.map((item) => ({ enabled: true, ...item })));
  }

  describe(): object[] {
    return this.items.map(({ label, type = 'normal', enabled, checked }) => ({
      label,
      type,
      enabled,
      checked,
    }));
  }

  click(label: string): void {
    const item = this.items.find((candidate) => candidate.label === label);
    if (!item?.enabled) throw new Error(`The menu has no item "${label}" to click.`);
    // Toggled before the handler runs, so that the handler can already read the new state.
    if (item.type === 'checkbox') item.checked = !item.checked;
    // Electron would pass arguments to `click`, but the host's menu items don't need them.
    (item.click as (() => void) | undefined)?.();
  }
}
