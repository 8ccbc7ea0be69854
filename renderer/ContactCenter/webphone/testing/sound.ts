/** In tests, each party hums a tone. The last digit of the party's number determines the pitch. */
const pitches = Array.from({ length: 10 }, (_, digit) => 600 + 100 * digit);
const lastDigit = (number: string): number => Number(number.at(-1));

/** Creates a microphone that hums the tone for this number. */
export function hum(context: AudioContext, number: string): MediaStream {
  const throat = new OscillatorNode(context, { frequency: pitches[lastDigit(number)] });
  const distance = new GainNode(context, { gain: 0.3 });
  const microphone = new MediaStreamAudioDestinationNode(context);
  throat.connect(distance).connect(microphone);
  throat.start();
  return microphone.stream;
}

/**
 * Resolves with the last digits of the parties that can be heard. Listens for a little more than a
 * second, because each party hums once in that time.
 */
export async function listenFor(context: AudioContext, stream: MediaStream): Promise<number[]> {
  const source = new MediaStreamAudioSourceNode(context, { mediaStream: stream });
  const analyser = new AnalyserNode(context, { fftSize: 4096, smoothingTimeConstant: 0 });
  source.connect(analyser);
  const spectrum = new Float32Array(analyser.frequencyBinCount);
  const heard = new Set<number>();
  for (const end = performance.now() + 1200; performance.now() < end;) {
    await new Promise((resolve) => setTimeout(resolve, 40));
    analyser.getFloatFrequencyData(spectrum);
    pitches.forEach((pitch, digit) => {
      const decibels = spectrum[Math.round((pitch * analyser.fftSize) / context.sampleRate)] ?? 0;
      if (decibels > -45) heard.add(digit);
    });
  }
  source.disconnect();
  return [...heard].sort();
}
