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
  '.jpeg': 'image/jpeg',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.map': 'application/json',
  '.mp3': 'audio/mpeg',
  '.pdf': 'application/pdf',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.wav': 'audio/wav',
  '.woff2': 'font/woff2',
};

export const contentTypeOf = (file: string): string =>
  contentTypes[extname(file).toLowerCase()] ?? 'application/octet-stream';

/** Creates a response with the file, or returns null if the folder doesn't contain the file. */
export async function readFileAnswer(folder: string, path: string): Promise<CloudAnswer | null> {
  const file = normalize(join(folder, path));
  if (!file.startsWith(folder + sep)) return null;
  try {
    const body = await readFile(file);
    return {
      status: 200,
      headers: { 'content-type': `${contentTypeOf(file)}; charset=utf-8` },
      body,
    };
  } catch {
    return null; // The path doesn't exist or is a folder.
  }
}
