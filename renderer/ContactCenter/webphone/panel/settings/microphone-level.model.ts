/** One measurement. `maxValue` is the gain setting from 0 to 100, by which the measured value was scaled. */
export type MicrophoneLevel = { approximatedValue: number; maxValue: number };

/** Expects the magnitudes of the spectrum, each from 0 to 255. */
export function measureLevel(magnitudes: Uint8Array, gain: number): MicrophoneLevel {
  let sum = 0;
  for (const magnitude of magnitudes) sum += magnitude;
  return { approximatedValue: (sum / magnitudes.length / 100) * gain, maxValue: gain };
}

/** The first bar is always lit, unless the microphone is turned down to 0. */
export function countLitBars(
  { approximatedValue, maxValue }: MicrophoneLevel,
  bars: number,
): number {
  if (maxValue === 0) return 0;
  return Math.min(bars, Math.round((approximatedValue * bars) / maxValue) + 1);
}
