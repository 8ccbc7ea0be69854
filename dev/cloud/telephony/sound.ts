/** The telephone network's sound: 20 ms of 8 kHz samples at a time. */
export type Frame = Int16Array;

export const frameMs = 20;
const sampleRate = 8000;
export const frameSamples = (sampleRate * frameMs) / 1000;

/** One place where sound goes in and comes out: a softphone, a far side, a link to another call. */
export type AudioEnd = {
  /** The frame to send. Null is silence. */
  speak(): Frame | null;
  hear(frame: Frame | null): void;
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
  const exponent = 24 - Math.clz32(magnitude); // bias keeps the eighth bit or a higher one set
  return ~(sign | (exponent << 4) | ((magnitude >> (exponent + 3)) & 15)) & 0xff;
};

/** G.711 in its μ-law form, which every softphone speaks. */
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

/** From 0 for silence to 1 for the loudest square wave. */
export const loudness = (frame: Frame | null): number =>
  frame === null
    ? 0
    : Math.sqrt(frame.reduce((sum, sample) => sum + sample * sample, 0) / frame.length) / 32_768;

/** A tune of soft notes that repeats; a note of 0 Hz is a rest. */
export function tune(notes: { hertz: number; ms: number }[], volume = 0.3): () => Frame {
  const samples = notes.flatMap(({ hertz, ms }) => {
    const length = (ms * sampleRate) / 1000;
    return Array.from({ length }, (_, index) => {
      const edge = Math.min(1, index / 80, (length - index) / 80); // 10 ms up and down: no clicks
      return Math.sin((2 * Math.PI * hertz * index) / sampleRate) * edge * volume * 32_767;
    });
  });
  let position = 0;
  return () =>
    Int16Array.from({ length: frameSamples }, () => samples[position++ % samples.length] ?? 0);
}

/** Somebody speaking: sound for 300 ms in each second, since noise suppression swallows steady tones. */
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
