/**
 * A measured volume. `maxValue` is the gain setting from 0 to 100. `approximatedValue` is the
 * measurement, already scaled by that setting.
 */
export type MicrophoneLevel = { approximatedValue: number; maxValue: number };

/** Measures the volume from the spectrum's magnitudes, which range from 0 to 255. */
export function measureLevel(magnitudes: Uint8Array, gain: number): MicrophoneLevel {
  let sum = 0;
  for (const magnitude of magnitudes) sum += magnitude;
  return { approximatedValue: (sum / magnitudes.length / 100) * gain, maxValue: gain };
}

/** The first bar is always lit, unless the microphone volume is set to 0. */
export function countLitBars(
  { approximatedValue, maxValue }: MicrophoneLevel,
  barCount: number,
): number {
  if (maxValue === 0) return 0;
  const alwaysLitBars = 1;
  const barsForVolume = Math.round((approximatedValue * barCount) / maxValue);
  return Math.min(barCount, alwaysLitBars + barsForVolume);
}
