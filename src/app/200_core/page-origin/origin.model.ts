import { dirname, join, relative, sep } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import type { PageRecord } from '../../environment.model';

/**
 * Returns whether a URL is the base URL or below it. For example, "/app/login" is below "/app", but
 * "/application" is not.
 */
export function isUnder(address: string, base: string): boolean {
  if (!URL.canParse(address)) return false;
  const { origin, pathname } = new URL(address);
  const baseUrl = new URL(base);
  const basePath = baseUrl.pathname.replace(/\/$/, '');
  if (origin !== baseUrl.origin) return false;
  return pathname === basePath || pathname.startsWith(`${basePath}/`);
}

/**
 * Converts the URL of a page in this application to the URL of that page in the web console.
 * Returns all other URLs unchanged.
 */
export function toConsoleAddress(address: string, internalOrigin: string, appUrl: string): string {
  if (!isUnder(address, internalOrigin)) return address;
  const { pathname, search, hash } = new URL(address);
  return `${appUrl}${pathname}${search}${hash}`.replace('/#/', '/');
}

/** Returns the path of a file in the folder. Throws if the path leads outside the folder. */
export function fileInside(folder: string, path: string): string {
  const file = join(folder, path);
  const relativePath = relative(folder, file);
  const isOutside = relativePath === '..' || relativePath.startsWith(`..${sep}`);
  const hasNullCharacter = file.includes('\0');
  if (isOutside || hasNullCharacter) {
    throw new Error(`Outside of the page's folder: ${path}`);
  }
  return file;
}

/** Returns the "file:" URL of the file on disk that the application serves at `address`. */
export function mapPath(address: string, page: PageRecord): string {
  const { pathname, search, hash } = new URL(address);
  const path = decodeURIComponent(pathname);
  const filePath = path.replace(`/${page.rendererName}/`, '');
  const isEntry = path === '/' || path.endsWith(`/${page.rendererName}`) || filePath === '';
  if (isEntry) return `${page.pageEntry}${search}${hash}`;
  const pageFolder = dirname(fileURLToPath(page.pageEntry));
  const fileUrl = pathToFileURL(fileInside(pageFolder, filePath)).href;
  return `${fileUrl}${search}${hash}`;
}
