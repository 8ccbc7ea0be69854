/*
 * Exercises the settings store with real files below Electron's user data folder. The tests use
 * different store names, because nothing deletes the folders in between. Opening a name again
 * builds a new store object, so what it returns has come from the disk.
 */
import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { app } from 'electron';
import { afterEach, expect, it, vi } from 'vitest';
import { getStore } from './store.helper';

const open = (name: string) =>
  getStore<{ version: string | null }>(name, {
    version: { type: ['string', 'null'], default: null },
  });
const folder = app.getPath('userData');
const keyOf = (name: string) => readFileSync(join(folder, name, 'key'), 'latin1');

afterEach(() => vi.restoreAllMocks());

it('encrypts each store with its own key', () => {
  open('One').set('version', '6.154.0');
  open('Two');
  expect(open('One').get('version')).toBe('6.154.0');
  expect(keyOf('One')).not.toBe(keyOf('Two'));
  expect(readFileSync(join(folder, 'One', 'config.json'), 'latin1')).not.toContain('6.154');
});

it.each(['key', 'config.json'])('uses the defaults if the file "%s" is damaged', (file) => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const name = `Damaged_${file}`;
  open(name).set('version', '1');
  // The store was written just before, so both files exist and only the named one becomes invalid.
  writeFileSync(join(folder, name, file), 'damaged');
  expect(open(name).get('version')).toBeNull();
  expect(readdirSync(folder).some((entry) => entry.startsWith(`${name}.unreadable`))).toBe(true);
});

it("keeps a value in memory if it can't be written to the disk", () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const store = open('Refused');
  const file = join(folder, 'Refused', 'config.json');
  // `rmSync` throws if the path is missing, so this step also requires that opening a store
  // already writes the file.
  rmSync(file);
  mkdirSync(file); // A folder at the file's path makes every write fail.
  store.set('version', '1');
  expect(store.get('version')).toBe('1');
});

it("uses the defaults if the store's folder can't be created", () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  // With a plain file as the parent, creating the folder fails, and so does renaming it, which
  // leaves `getStore` with its last resort: a store without a file.
  writeFileSync(join(folder, 'file'), '');
  const store = open('file/Impossible');
  expect(store.get('version')).toBeNull();
  store.set('version', '1');
  expect(store.get('version')).toBe('1');
});
