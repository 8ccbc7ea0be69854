import { countLitBars, measureLevel } from './microphone-level.model';

const spectrum = (magnitude: number) => new Uint8Array(512).fill(magnitude);

it.each([
  ['one bar in silence', 0, 50, 1],
  ['about half of them for a voice', 50, 50, 9],
  ['as many whatever the gain', 50, 3, 9],
  ['all for a shout', 255, 100, 15],
  ['none when the microphone is turned down', 50, 0, 0],
])('lights %s', (_, magnitude, gain, lit) =>
  expect(countLitBars(measureLevel(spectrum(magnitude), gain), 15)).toBe(lit),
);
