import { dirname, join, relative, sep } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import type { PageRecord } from '../../environment.model';

/** Whether an address lies at or below another: the same origin, and whole segments of the path. */
export function isUnder(address: string, base: string): boolean {
  if (!URL.canParse(address)) return false;
  const { origin, pathname } = new URL(address);
  const parent = new URL(base);
  const folder = parent.pathname.replace(/\/$/, '');
  return origin === parent.origin && (pathname === folder || pathname.startsWith(`${folder}/`));
}

/** Turns a route of the page into the same route as the web console serves it; others stay. */
export function toConsoleAddress(address: string, internalOrigin: string, appUrl: string): string {
  if (!isUnder(address, internalOrigin)) return address;
  const { pathname, search, hash } = new URL(address);
  return `${appUrl}${pathname}${search}${hash}`.replace('/#/', '/');
}

/** Throws for a path that leads out of the folder. */
export function fileInside(folder: string, path: string): string {
  const file = join(folder, path);
  const way = relative(folder, file);
  if (way === '..' || way.startsWith(`..${sep}`) || file.includes('\0')) {
    throw new Error(`Outside of the page's folder: ${path}`);
  }
  return file;
}

/** The file address that serves an address of the internal origin. */
export function mapPath(address: string, page: PageRecord): string {
  const { pathname, search, hash } = new URL(address);
  const path = decodeURIComponent(pathname);
  const isEntry = path === '/' || path.endsWith(`/${page.rendererName}`);
  const inner = isEntry ? '' : path.replace(`/${page.rendererName}/`, '');
  if (inner === '') return `${page.pageEntry}${search}${hash}`;
  const folder = dirname(fileURLToPath(page.pageEntry));
  return `${pathToFileURL(fileInside(folder, inner)).href}${search}${hash}`;
}
