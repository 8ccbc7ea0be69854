import { readFile } from 'node:fs/promises';
import { extname, join, normalize, sep } from 'node:path';
import { type CloudAnswer } from './router.ts';

const contentTypes: Record<string, string> = {
  '.config': 'text/javascript',
  '.css': 'text/css',
  '.csv': 'text/csv',
  '.gif': 'image/gif',
  '.html': 'text/html',
  '.ico': 'image/x-icon',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.map': 'application/json',
  '.mp3': 'audio/mpeg',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.wav': 'audio/wav',
  '.woff2': 'font/woff2',
};

/** Null when the folder has no such file. */
export async function readFileAnswer(folder: string, path: string): Promise<CloudAnswer | null> {
  const file = normalize(join(folder, path));
  if (!file.startsWith(folder + sep)) return null;
  try {
    const body = await readFile(file);
    const type = contentTypes[extname(file)] ?? 'application/octet-stream';
    return { status: 200, headers: { 'content-type': `${type}; charset=utf-8` }, body };
  } catch {
    return null; // missing, or a folder
  }
}
