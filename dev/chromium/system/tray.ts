/*
 * Simulates the tray icon by storing its tooltip and menu, and remembers one current tray in a
 * static field. Creating a tray makes it the current one, and whether a tray is destroyed is
 * derived from that field alone.
 */
import type { NativeImage as ElectronImage, Tray as ElectronTray } from 'electron';
import { EventEmitter } from 'node:events';
import type { Menu } from './menu.ts';

/** Stores only the path of the image file, because nothing draws the image. */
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
  static current: Tray | null = null;

  toolTip = '';
  menu: Menu | null = null;

  constructor(_image: NativeImage | string) {
    super();
    Tray.current = this;
  }

  setToolTip(toolTip: string): void {
    this.toolTip = toolTip;
  }
  setContextMenu(menu: Menu | null): void {
    this.menu = menu;
  }
  destroy(): void {
    // An older tray must not clear the field when a newer one has taken its place.
    if (Tray.current === this) Tray.current = null;
  }
  isDestroyed(): boolean {
    // A tray that was replaced by a newer one also counts as destroyed.
    return Tray.current !== this;
  }
}
