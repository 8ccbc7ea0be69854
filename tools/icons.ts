// Turns the icons' drawings, SVG files with lines, into the filled outlines that the page draws:
// `npm run icons` writes a `drawings.model.ts` beside every `drawings` folder.
import { glob, readFile, writeFile } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
import loadPathKit from 'pathkit-wasm';
import { format, resolveConfig } from 'prettier';
import { root } from './processes.ts';

const pathKit = await loadPathKit({
  wasmBinary: await readFile(join(root, 'node_modules/pathkit-wasm/bin/pathkit.wasm')),
});

const attribute = (element: string, name: string): string | undefined =>
  element.match(new RegExp(`\\s${name}="([^"]*)"`))?.[1];

// The library simplifies curves that look the same at the drawing's size, so it gets an enlarged drawing.
const zoom = 8;
const round = (number: number): number => Math.round((number / zoom) * 100) / 100;

const letters = new Map([
  [pathKit.MOVE_VERB, 'M'],
  [pathKit.LINE_VERB, 'L'],
  [pathKit.QUAD_VERB, 'Q'],
  [pathKit.CUBIC_VERB, 'C'],
  [pathKit.CLOSE_VERB, 'Z'],
]);

/** Converts the library's path commands. Its conics are round corners, which become SVG arcs. */
function toPathData(commands: number[][]): string {
  let [x, y] = [0, 0];
  return commands
    .map(([verb = 0, ...numbers]) => {
      const [fromX, fromY] = [x, y];
      if (verb !== pathKit.CONIC_VERB) {
        [x, y] = [numbers.at(-2) ?? x, numbers.at(-1) ?? y];
        return `${letters.get(verb)}${numbers.map(round).join(' ')}`;
      }
      const [controlX = 0, controlY = 0, toX = 0, toY = 0, weight = 0] = numbers;
      [x, y] = [toX, toY];
      if (round(fromX) === round(x) && round(fromY) === round(y)) return '';
      const radius = round(Math.hypot(x - fromX, y - fromY) / 2 / Math.sqrt(1 - weight ** 2));
      const isClockwise = (controlX - fromX) * (y - fromY) > (controlY - fromY) * (x - fromX);
      return `A${radius} ${radius} 0 0 ${isClockwise ? 1 : 0} ${round(x)} ${round(y)}`;
    })
    .join('');
}

/**
 * Returns the outline of a drawing. Black shapes are added to it, and white ones are cut out. Any other
 * fill colour is kept.
 */
function outline(svg: string): string {
  const [width, height] = (attribute(svg, 'viewBox') ?? '').split(' ').slice(2).map(Number);
  const drawing = pathKit.NewPath();
  let color: string | undefined;
  for (const [element] of svg.matchAll(/<path[^>]*>/g)) {
    const shape = pathKit.FromSVGString(attribute(element, 'd') ?? '');
    shape.transform(zoom, 0, 0, 0, zoom, 0, 0, 0, 1);
    const line = attribute(element, 'stroke');
    if (line) {
      shape.stroke({
        width: Number(attribute(element, 'stroke-width')) * zoom,
        cap: pathKit.StrokeCap.ROUND,
        join: pathKit.StrokeJoin.ROUND,
      });
    }
    const paint = line ?? attribute(element, 'fill') ?? 'black';
    const isCut = paint === 'white';
    drawing.op(shape, isCut ? pathKit.PathOp.DIFFERENCE : pathKit.PathOp.UNION);
    if (!isCut && paint !== 'black') color = paint;
    shape.delete();
  }
  const path = toPathData(drawing.toCmds());
  drawing.delete();
  return JSON.stringify({ width, height, path, color });
}

const constantName = (file: string): string =>
  basename(file, '.svg').replace(/-(\w)/g, (_, letter: string) => letter.toUpperCase());

const folders = new Map<string, string[]>();
for await (const file of glob('renderer/ContactCenter/**/drawings/*.svg', { cwd: root })) {
  folders.set(dirname(file), [...(folders.get(dirname(file)) ?? []), file]);
}
for (const [folder, files] of folders) {
  const drawings = await Promise.all(
    files.sort().map(async (file) => {
      const svg = await readFile(join(root, file), 'utf8');
      return `export const ${constantName(file)}: IconDrawing = ${outline(svg)};`;
    }),
  );
  const target = join(root, dirname(folder), 'drawings.model.ts');
  const text = [
    '// Written by tools/icons.ts from the files in drawings/.',
    "import type { IconDrawing } from '@ui-kit/icons/icon.model';",
    '',
    ...drawings,
  ].join('\n');
  await writeFile(
    target,
    await format(text, { ...(await resolveConfig(target)), filepath: target }),
  );
  console.log(`${folder}: ${drawings.length} drawings`);
}
