/** 20 ms of sound at 8000 samples per second. */
export type Frame = Int16Array;

export const frameMs = 20;
const sampleRate = 8000;
export const frameSamples = (sampleRate * frameMs) / 1000;

/** Anything on a call that sends and receives sound, such as a softphone or a simulated client. */
export type AudioEnd = {
  /** Returns the next frame from this end. Null means silence. */
  readFrame(): Frame | null;
  sendFrame(frame: Frame | null): void;
};

const bias = 0x84;
const clip = 32_635;

const decodeSample = (byte: number): number => {
  const inverted = ~byte & 0xff;
  const exponent = (inverted >> 4) & 7;
  const magnitude = ((((inverted & 15) << 3) + bias) << exponent) - bias;
  return inverted & 0x80 ? -magnitude : magnitude;
};
const decoded = Int16Array.from({ length: 256 }, (_, byte) => decodeSample(byte));

const encodeSample = (sample: number): number => {
  const sign = sample < 0 ? 0x80 : 0;
  const magnitude = Math.min(Math.abs(sample), clip) + bias;
  const exponent = 24 - Math.clz32(magnitude); // Never negative, because of the bias.
  return ~(sign | (exponent << 4) | ((magnitude >> (exponent + 3)) & 15)) & 0xff;
};

/** Converts from and to G.711 μ-law, the audio format that all softphones support. */
export const decodeMuLaw = (bytes: Uint8Array): Frame =>
  Int16Array.from(bytes, (byte) => decoded[byte] ?? 0);
export const encodeMuLaw = (frame: Frame): Buffer => Buffer.from(Array.from(frame, encodeSample));

export function mix(frames: (Frame | null)[]): Frame | null {
  const audible = frames.filter((frame) => frame !== null);
  if (audible.length < 2) return audible[0] ?? null;
  return Int16Array.from({ length: frameSamples }, (_, index) => {
    const sum = audible.reduce((total, frame) => total + (frame[index] ?? 0), 0);
    return Math.max(-32_768, Math.min(32_767, sum));
  });
}

/** Returns 0 for silence, and up to 1 for the loudest possible sound. */
export const loudness = (frame: Frame | null): number =>
  frame === null
    ? 0
    : Math.sqrt(frame.reduce((sum, sample) => sum + sample * sample, 0) / frame.length) / 32_768;

/** Returns a function that plays the notes in a loop, frame by frame. A note of 0 Hz is a pause. */
export function tune(notes: { hertz: number; ms: number }[], volume = 0.3): () => Frame {
  const samples = notes.flatMap(({ hertz, ms }) => {
    const length = (ms * sampleRate) / 1000;
    return Array.from({ length }, (_, index) => {
      // Fades each note in and out to avoid clicks.
      const edge = Math.min(1, index / 80, (length - index) / 80);
      return Math.sin((2 * Math.PI * hertz * index) / sampleRate) * edge * volume * 32_767;
    });
  });
  let position = 0;
  return () =>
    Int16Array.from({ length: frameSamples }, () => samples[position++ % samples.length] ?? 0);
}

/** Simulates speech with short beeps, because noise suppression would remove a steady tone. */
export const voice = (hertz: number): (() => Frame) =>
  tune([
    { hertz, ms: 300 },
    { hertz: 0, ms: 700 },
  ]);
export const holdMusic = (): (() => Frame) =>
  tune(
    [262, 330, 392, 523, 392, 330].map((hertz) => ({ hertz, ms: 400 })),
    0.1,
  );
export const ringbackTone = (): (() => Frame) =>
  tune(
    [
      { hertz: 425, ms: 1000 },
      { hertz: 0, ms: 3000 },
    ],
    0.1,
  );
