/*
 * Runs measurement and bar count together on flat spectra, with 15 bars.
 */
import { countLitBars, measureLevel } from './microphone-level.model';

const spectrum = (magnitude: number) => new Uint8Array(512).fill(magnitude);

it.each([
  ['one bar in silence', 0, 50, 1],
  ['about half of the bars for a voice', 50, 50, 9],
  ['the same number of bars at any gain', 50, 3, 9],
  ['all bars for a shout', 255, 100, 15],
  ['no bar when the microphone is turned down to 0', 50, 0, 0],
])('lights %s', (_, magnitude, gain, lit) =>
  expect(countLitBars(measureLevel(spectrum(magnitude), gain), 15)).toBe(lit),
);
