/** One measurement, scaled by the gain setting, which `maxValue` is: 0 to 100. */
export type MicrophoneLevel = { approximatedValue: number; maxValue: number };

/** Expects the magnitudes of the spectrum, which are 0 to 255 each. */
export function measureLevel(magnitudes: Uint8Array, gain: number): MicrophoneLevel {
  let sum = 0;
  for (const magnitude of magnitudes) sum += magnitude;
  return { approximatedValue: (sum / magnitudes.length / 100) * gain, maxValue: gain };
}

/** How many of the bars are lit. The first one always is, unless the microphone is turned down to nothing. */
export function countLitBars(
  { approximatedValue, maxValue }: MicrophoneLevel,
  bars: number,
): number {
  if (maxValue === 0) return 0;
  return Math.min(bars, Math.round((approximatedValue * bars) / maxValue) + 1);
}
