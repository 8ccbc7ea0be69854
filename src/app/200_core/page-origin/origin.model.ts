import { dirname, join, relative, sep } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import type { PageRecord } from '../../environment.model';

/** Returns whether an address is equal to the base or below it. Only whole path segments count. */
export function isUnder(address: string, base: string): boolean {
  if (!URL.canParse(address)) return false;
  const { origin, pathname } = new URL(address);
  const parent = new URL(base);
  const folder = parent.pathname.replace(/\/$/, '');
  return origin === parent.origin && (pathname === folder || pathname.startsWith(`${folder}/`));
}

/**
 * Converts an address of the page to that of the same route in the web console. Returns other addresses
 * unchanged.
 */
export function toConsoleAddress(address: string, internalOrigin: string, appUrl: string): string {
  if (!isUnder(address, internalOrigin)) return address;
  const { pathname, search, hash } = new URL(address);
  return `${appUrl}${pathname}${search}${hash}`.replace('/#/', '/');
}

/** Returns the path of a file in the folder. Throws if the path leads out of it. */
export function fileInside(folder: string, path: string): string {
  const file = join(folder, path);
  const relativePath = relative(folder, file);
  if (relativePath === '..' || relativePath.startsWith(`..${sep}`) || file.includes('\0')) {
    throw new Error(`Outside of the page's folder: ${path}`);
  }
  return file;
}

/** Returns the file address for an address of the internal origin. */
export function mapPath(address: string, page: PageRecord): string {
  const { pathname, search, hash } = new URL(address);
  const path = decodeURIComponent(pathname);
  const isEntry = path === '/' || path.endsWith(`/${page.rendererName}`);
  const innerPath = isEntry ? '' : path.replace(`/${page.rendererName}/`, '');
  if (innerPath === '') return `${page.pageEntry}${search}${hash}`;
  const folder = dirname(fileURLToPath(page.pageEntry));
  return `${pathToFileURL(fileInside(folder, innerPath)).href}${search}${hash}`;
}
