/*
 * Simulates the tray icon and registers it with the simulated desktop, which can then read its
 * state and trigger clicks. The view and the acts are closures over the tray, so they use the
 * tooltip and menu that are set when they run, not those at construction.
 */
import type { NativeImage as ElectronImage, Tray as ElectronTray } from 'electron';
import { EventEmitter } from 'node:events';
import { addAct, addView } from './desktop.ts';
import type { Menu } from './menu.ts';

/** An image is known by its file alone: nothing here draws it. */
class NativeImage implements Pick<ElectronImage, 'isEmpty' | 'setTemplateImage'> {
  readonly path: string;

  constructor(path: string) {
    this.path = path;
  }
  isEmpty(): boolean {
    return this.path === '';
  }
  resize(): NativeImage {
    return this;
  }
  setTemplateImage(): void {}
}

export const nativeImage = {
  createFromPath: (path: string) => new NativeImage(path),
  createEmpty: () => new NativeImage(''),
};

export class Tray
  extends EventEmitter
  implements Pick<ElectronTray, 'setToolTip' | 'destroy' | 'isDestroyed'>
{
  private toolTip = '';
  private menu: Menu | null = null;
  private hasEnded = false;

  constructor(_image: NativeImage | string) {
    super();
    const view = () => ({ toolTip: this.toolTip, menu: this.menu?.describe() ?? [] });
    // A destroyed tray is reported as null, which differs from a tray without a menu, whose item
    // list is empty.
    addView('tray', () => (this.hasEnded ? null : view()));
    addAct('clickTray', () => this.emit('click'));
    // Does nothing while no menu is set.
    addAct('clickTrayMenu', (label) => this.menu?.click(label));
  }

  setToolTip(toolTip: string): void {
    this.toolTip = toolTip;
  }
  setContextMenu(menu: Menu | null): void {
    this.menu = menu;
  }
  destroy(): void {
    this.hasEnded = true;
  }
  isDestroyed(): boolean {
    return this.hasEnded;
  }
}
