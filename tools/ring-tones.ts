// Makes the softphone's ring tones and signal tones: node tools/ring-tones.ts [NAME]
// It needs the encoder `lame`; the files it writes are committed.
import { spawnSync } from 'node:child_process';
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './processes.ts';

const sampleRate = 44_100;
/**
 * `encode` writes here and replaces files of the same name.
 */
const folder = join(root, 'renderer/ContactCenter/assets/audio/rings');

/** A partial rings at `ratio` times the note's pitch and fades to a third within `decay` seconds. */
type Partial = { ratio: number; gain: number; decay: number };
/**
 * `attackMs` is the time a note takes to reach its full level. Without `tremoloHertz`, the level
 * only fades after that.
 */
type Instrument = { attackMs: number; partials: Partial[]; tremoloHertz?: number };
/**
 * Notes stand one step apart: "C5 . E5+G5 ." plays C, waits a step, and plays E and G together.
 * Parts that are shorter than the ring repeat.
 */
type Part = { instrument: Instrument; notes: string; gain?: number };
/**
 * A ring lasts as long as its longest part: 20 steps of 160 ms take 3.2 s. `room` scales the
 * echoes, and `render` sets it to 0.25 if it is absent.
 */
type Ring = { stepMs: number; parts: Part[]; room?: number };

const partial = (ratio: number, gain: number, decay: number): Partial => ({ ratio, gain, decay });
/**
 * The high partials fade much sooner than the note itself, which leaves a short knock at the
 * start. After 0.28 s the first partial is at 37 % of its level, the second at about 2 %.
 */
const marimba: Instrument = {
  attackMs: 3,
  partials: [partial(1, 1, 0.28), partial(3.95, 0.22, 0.07), partial(9.4, 0.05, 0.03)],
};
const kalimba: Instrument = {
  attackMs: 3,
  partials: [partial(1, 1, 0.5), partial(2, 0.12, 0.3), partial(5.4, 0.1, 0.06)],
};
const bell: Instrument = {
  attackMs: 4,
  partials: [
    partial(1, 1, 0.9),
    partial(2, 0.35, 0.6),
    partial(2.76, 0.2, 0.35),
    partial(5.4, 0.08, 0.15),
  ],
};
/**
 * Two partials that lie this close together beat against each other. At E6, about 1319 Hz, a ratio
 * of 1.003 is 4 Hz away, so the note swells about four times a second.
 */
const glass: Instrument = {
  attackMs: 8,
  partials: [partial(1, 1, 1.1), partial(1.003, 0.5, 1.1), partial(2.32, 0.16, 0.5)],
};
const flute: Instrument = {
  attackMs: 35,
  partials: [partial(1, 1, 0.35), partial(2, 0.2, 0.25), partial(3, 0.06, 0.15)],
};
/**
 * The slow attack hides the start of a note, so this suits chords behind a melody.
 */
const pad: Instrument = {
  attackMs: 140,
  partials: [partial(1, 1, 1), partial(1.004, 0.7, 1), partial(2, 0.2, 0.7), partial(3, 0.06, 0.5)],
};
const bass: Instrument = {
  attackMs: 8,
  partials: [partial(1, 1, 0.4), partial(2, 0.4, 0.25), partial(3, 0.12, 0.15)],
};
/**
 * With so short a decay, `play` ends the longer partial after 0.21 s.
 */
const wood: Instrument = {
  attackMs: 1,
  partials: [partial(1, 1, 0.035), partial(2.6, 0.4, 0.02)],
};
const buzz: Instrument = {
  attackMs: 25,
  partials: [partial(1, 1, 0.5), partial(2, 0.6, 0.5), partial(3, 0.35, 0.4), partial(5, 0.1, 0.3)],
  tremoloHertz: 24,
};
/** Two metal bells under a hammer that strikes 20 times a second. */
const hammeredBell: Instrument = {
  attackMs: 6,
  partials: [partial(1, 1, 0.8), partial(1.26, 0.8, 0.8), partial(2.71, 0.25, 0.5)],
  tremoloHertz: 20,
};

/**
 * The keys become the file names. In each ring, the length of every part must divide the length of
 * the longest one, or `render` throws. In the Tictac ring, the 4 steps of `wood` repeat 8 times
 * under the 32 steps of `kalimba`. Rests at the end of the longest part make the pause before the
 * ring repeats.
 */
const rings: Record<string, Ring> = {
  '00_Ringtone_Default': {
    stepMs: 150,
    parts: [
      { instrument: kalimba, notes: 'E5 . G5 . B5 . . G5 A5 . . . E5 . . . . . . . . .' },
      { instrument: bass, notes: 'C3 . . . . . . . A2 . . . . . . . . . . . . .', gain: 0.5 },
    ],
  },
  '01_Ringtone_High': {
    stepMs: 120,
    parts: [
      { instrument: bell, notes: 'G6 . E6 . G6 . C7 . . . . . G6 . E6 . G6 . D7 . . . . . . .' },
    ],
  },
  '02_Ringtone_Marimba': {
    stepMs: 130,
    parts: [
      { instrument: marimba, notes: 'C5 E5 G5 E5 A5 . G5 . E5 . D5 E5 C5 . . . G4 . C5 . . . . .' },
      {
        instrument: marimba,
        notes: 'C4 . . . F4 . . . C4 . G3 . C4 . . . . . . . . . . .',
        gain: 0.7,
      },
    ],
  },
  '03_Ringtone_Joy': {
    stepMs: 140,
    parts: [
      { instrument: kalimba, notes: 'D5 F#5 A5 D6 . A5 B5 . D6 . A5 . F#5 . . . . . . .' },
      { instrument: bell, notes: '. . . D6 . . . . D6 . . . . . . . . . . .', gain: 0.25 },
    ],
  },
  '04_Ringtone_Vibro': {
    stepMs: 200,
    parts: [{ instrument: buzz, notes: 'D3 . . A3 . . . . . . D3 . . A3 . . . . . .' }],
    room: 0.1,
  },
  '05_Ringtone_Gladness': {
    stepMs: 150,
    parts: [
      { instrument: bell, notes: 'A5 . C#6 . E6 . . C#6 D6 . B5 . A5 . . . . . . .' },
      { instrument: pad, notes: 'A3+E4 . . . . . . . D4+F#4 . . . A3+E4 . . . . . . .', gain: 0.3 },
    ],
  },
  '06_Ringtone_mosquito': {
    stepMs: 70,
    parts: [
      {
        instrument: flute,
        notes:
          'A6 B6 A6 B6 A6 B6 A6 . . . E7 . . . . . . . A6 B6 A6 B6 A6 B6 A6 . . . C#7 . . . . . . . . . . .',
      },
    ],
  },
  '07_Ringtone_Low': {
    stepMs: 170,
    parts: [
      { instrument: bass, notes: 'G2 . D3 . G3 . . D3 F3 . C3 . G2 . . . . . . .' },
      { instrument: marimba, notes: 'G3 . . . . . B3 . . . C4 . B3 . . . . . . .', gain: 0.5 },
    ],
  },
  '08_Ringtone_Deskphone': {
    stepMs: 60,
    parts: [
      {
        instrument: flute,
        notes: `${'A5 C#6 '.repeat(8)}${'. '.repeat(6)}${'A5 C#6 '.repeat(8)}${'. '.repeat(30)}`,
      },
    ],
    room: 0.1,
  },
  '09_Ringtone_Crystal': {
    stepMs: 200,
    parts: [{ instrument: glass, notes: 'E6 . B6 . G#6 . . F#6 . B5 . . . . E6+B6 . . . . . . .' }],
    room: 0.5,
  },
  '10_Ringtone_River': {
    stepMs: 110,
    parts: [
      {
        instrument: kalimba,
        notes:
          'G4 B4 D5 G5 B5 D6 B5 G5 F#4 A4 D5 F#5 A5 D6 A5 F#5 E4 G4 B4 E5 G5 B5 G5 E5 D4 A4 D5 . . . . . . . . .',
      },
      { instrument: pad, notes: `G3 ${'. '.repeat(15)}E3 ${'. '.repeat(19)}`, gain: 0.3 },
    ],
    room: 0.35,
  },
  '11_Ringtone_Tictac': {
    stepMs: 125,
    parts: [
      { instrument: wood, notes: 'C6 . G5 . ' },
      {
        instrument: kalimba,
        notes: '. . . . C5 . . . . . . . E5 . . . . . . . G5 . E5 . C5 . . . . . . .',
      },
    ],
    room: 0.15,
  },
  '12_Ringtone_Happy': {
    stepMs: 125,
    parts: [
      { instrument: marimba, notes: 'C5 C5 E5 G5 . E5 G5 . A5 A5 G5 E5 . D5 C5 . . . . . . . . .' },
      { instrument: wood, notes: '. . G5 . ', gain: 0.35 },
      { instrument: bass, notes: 'C3 . . . C3 . . . F3 . . . C3 . . . . . . . . . . .', gain: 0.5 },
    ],
  },
  '13_Ringtone_TruePhone': {
    stepMs: 100,
    parts: [
      {
        instrument: hammeredBell,
        notes: `F#6 . . . F#6 . . . ${'. '.repeat(5)}F#6 . . . F#6 . . . ${'. '.repeat(19)}`,
      },
    ],
    room: 0.2,
  },
  '14_Ringtone_Bonus': {
    stepMs: 90,
    parts: [
      {
        instrument: bell,
        notes: 'B5 E6 . . . . G#5 B5 E6 G#6 . . . . . . . . . . B5 E6 . . . . . . . . . . . .',
      },
    ],
  },
  '15_Ringtone_ChristmasDay': {
    stepMs: 160,
    parts: [
      // Joy to the World, a carol of 1719.
      {
        instrument: bell,
        notes: 'D6 . . C#6 . B5 A5 . . . G5 . F#5 . . . E5 . . . D5 . . . . . . .',
      },
      {
        instrument: pad,
        notes: `D4+A4 ${'. '.repeat(9)}G3+D4 . . . . . A3+E4 . . . D4 . . . . . . .`,
        gain: 0.25,
      },
    ],
    room: 0.4,
  },
  '16_Ringtone_JingleBells': {
    stepMs: 140,
    parts: [
      // Jingle Bells, a song of 1857.
      {
        instrument: bell,
        notes: 'E5 . E5 . E5 . . . E5 . E5 . E5 . . . E5 . G5 . C5 . . D5 E5 . . . . . . .',
      },
      { instrument: glass, notes: 'C7 . ', gain: 0.06 },
    ],
  },
  '17_Ringtone_Clouds': {
    stepMs: 240,
    parts: [
      { instrument: pad, notes: 'C4+G4+E5 . . . . . . A3+E4+C5 . . . . . . . . . .' },
      { instrument: glass, notes: '. . G5 . B5 . . . E5 . . . . . . . . .', gain: 0.4 },
    ],
    room: 0.6,
  },
  '18_Ringtone_Joyness': {
    stepMs: 130,
    parts: [
      {
        instrument: kalimba,
        notes: 'F5 A5 C6 . F6 . C6 . D6 . . C6 A5 . . . G5 A5 F5 . . . . . . .',
      },
      {
        instrument: marimba,
        notes: 'F4 . . . A4 . . . Bb4 . . . F4 . . . C4 . F4 . . . . . . .',
        gain: 0.5,
      },
    ],
  },
  '19_Ringtone_Magical': {
    stepMs: 95,
    parts: [
      {
        instrument: glass,
        notes:
          'C5 E5 F#5 A5 B5 E6 F#6 A6 B6 . . . . . . . B6 A6 F#6 E6 B5 . . . . . . . . . . . . . . .',
      },
    ],
    room: 0.6,
  },
  '20_Ringtone_Mountain': {
    stepMs: 190,
    parts: [
      { instrument: flute, notes: 'G4 . D5 . . G5 . . . F5 . D5 . . . . . . . . . .' },
      { instrument: pad, notes: 'G3+D4 . . . . . . . . F3+C4 . . . . . . . . . . . .', gain: 0.35 },
    ],
    room: 0.7,
  },
  '21_Ringtone_Sunny': {
    stepMs: 140,
    parts: [
      { instrument: kalimba, notes: 'G5 . E5 G5 . C6 . . B5 . A5 . G5 . . . . . . . . .' },
      {
        instrument: marimba,
        notes: 'C4 G4 E4 G4 C4 G4 E4 G4 F4 C5 A4 C5 C4 . . . . . . . . .',
        gain: 0.4,
      },
    ],
  },
  CallWaiting: {
    stepMs: 160,
    parts: [{ instrument: flute, notes: `E5 . B5 . . ${'. '.repeat(15)}` }],
    room: 0.15,
  },
  Campaign: {
    stepMs: 130,
    parts: [{ instrument: marimba, notes: 'G4 . C5 . E5 . G5 . . . E5 . G5 . . . . . . .' }],
  },
  AutoAnswer: {
    stepMs: 110,
    parts: [{ instrument: bell, notes: `C6 . G6 ${'. '.repeat(16)}` }],
    room: 0.15,
  },
};

/**
 * Semitones above the C of the same octave.
 */
const semitones: Record<string, number> = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 };

function toHertz(note: string): number {
  const [, letter = '', accidental, octave] = /^([A-G])([#b]?)(\d)$/.exec(note) ?? [];
  const shift = accidental === '#' ? 1 : accidental === 'b' ? -1 : 0;
  // Counts semitones from A4, which is 9 above C4. C5 gives 0 + 0 - 9 + 12 = 3, so about 523 Hz,
  // and Bb4 gives 11 - 1 - 9 + 0 = 1, so about 466 Hz. Text that doesn't match the pattern leaves
  // the letter empty, which ends in NaN and the error below.
  const fromA4 = (semitones[letter] ?? NaN) + shift - 9 + (Number(octave) - 4) * 12;
  if (Number.isNaN(fromA4)) throw new Error(`not a note: ${note}`);
  return 440 * 2 ** (fromA4 / 12);
}

/** What still sounds at the end goes on at the beginning, so that the ring repeats without a seam. */
function play(
  sound: Float32Array,
  instrument: Instrument,
  hertz: number,
  at: number,
  gain: number,
): void {
  const { attackMs, partials, tremoloHertz } = instrument;
  for (const { ratio, gain: share, decay } of partials) {
    // After six decay times a partial is down to e^-6, about 0.25 % of its level, and can stop.
    // The cap at the ring's length keeps a long note from going round the circle and overlapping
    // its own start.
    const length = Math.min(sound.length, Math.round(decay * 6 * sampleRate));
    for (let index = 0; index < length; index += 1) {
      const time = index / sampleRate;
      const attack = Math.min(1, (time * 1000) / attackMs);
      // Swings between 0.2 and 1, so the note never falls silent between two strokes.
      const tremolo = tremoloHertz ? 0.6 + 0.4 * Math.cos(2 * Math.PI * tremoloHertz * time) : 1;
      // The squared sine rises smoothly from 0 to 1 during the attack, because a sudden start
      // would click. The exponential gives the fade that `decay` describes.
      const level = Math.sin((attack * Math.PI) / 2) ** 2 * Math.exp(-time / decay) * tremolo;
      // Adds to what is there, since notes and parts overlap. An index past the end continues at
      // the beginning.
      const place = (at + index) % sound.length;
      sound[place] =
        (sound[place] ?? 0) + Math.sin(2 * Math.PI * hertz * ratio * time) * level * share * gain;
    }
  }
}

/** A few echoes that grow softer, in a circle as well. */
function addRoom(dry: Float32Array, amount: number): Float32Array {
  // The uneven distances keep the echoes from merging into a regular flutter.
  const echoesMs = [29, 47, 71, 113, 167, 241, 331];
  return dry.map((sample, index) =>
    echoesMs.reduce((sum, ms, order) => {
      const delay = Math.round((ms * sampleRate) / 1000);
      // Reads the dry sound only, so echoes have no echoes of their own. Adding the length keeps
      // the index from being negative, as `%` keeps the sign in JavaScript. This needs a ring of
      // at least 331 ms, the longest delay.
      const echo = dry[(index - delay + dry.length) % dry.length] ?? 0;
      // With an amount of 0.25, the first echo has about 11 % of the sound's level and the seventh
      // about 2 %.
      return sum + echo * amount * 0.45 * 0.75 ** order;
    }, sample),
  );
}

function render({ stepMs, parts, room = 0.25 }: Ring): Float32Array {
  // Some notes end with a space. Without `trim`, that would add an empty step, which `toHertz`
  // rejects.
  const scores = parts.map(({ notes }) => notes.trim().split(/\s+/));
  const steps = Math.max(...scores.map(({ length }) => length));
  for (const { length } of scores) {
    // A part that doesn't fit a whole number of times would break off midway where the ring starts
    // again.
    if (steps % length > 0) throw new Error(`${length} steps do not fill ${steps}`);
  }
  // Rounded once for all steps, so that each note starts at a whole sample and the steps stay
  // equal: 125 ms become 5513 samples.
  const stepSamples = Math.round((stepMs * sampleRate) / 1000);
  const sound = new Float32Array(steps * stepSamples);
  parts.forEach(({ instrument, gain = 1 }, index) => {
    const score = scores[index] ?? [];
    for (let step = 0; step < steps; step += 1) {
      const chord = (score[step % score.length] ?? '.').split('+').filter((note) => note !== '.');
      for (const note of chord) {
        // Dividing by the root of the number of notes keeps a chord about as loud as a single
        // note: two notes get 0.71 of the gain each, three get 0.58.
        play(sound, instrument, toHertz(note), step * stepSamples, gain / Math.sqrt(chord.length));
      }
    }
  });
  // The echoes come first because they change the peak that `level` measures.
  return level(addRoom(sound, room));
}

/** All rings are about equally loud, and none comes near the limit. */
function level(sound: Float32Array): Float32Array {
  const peak = sound.reduce((highest, sample) => Math.max(highest, Math.abs(sample)), 0);
  // Leaves out pauses and faint tails. Otherwise a ring with long rests would count as quiet and
  // be made too loud.
  const loud = sound.filter((sample) => Math.abs(sample) > peak / 20);
  const loudness = Math.sqrt(loud.reduce((sum, sample) => sum + sample * sample, 0) / loud.length);
  // Aims at a loudness of 0.2, unless that lifts the peak above 0.8. With a loudness of 0.1 and a
  // peak of 0.5, the factors are 2 and 1.6, so 1.6 wins.
  const gain = Math.min(0.2 / loudness, 0.8 / peak);
  return sound.map((sample) => sample * gain);
}

function encode(name: string, sound: Float32Array): void {
  // An `Int16Array` wraps values that don't fit. The peak of 0.8 from `level` stays within about
  // 26,214.
  const samples = Int16Array.from(sound, (sample) => Math.round(sample * 32_767));
  // The raw samples have no header, so these options must describe them. `44.1` repeats
  // `sampleRate` in kHz: change both together.
  const format = ['-r', '-s', '44.1', '--bitwidth', '16', '--signed', '--little-endian', '-m', 'm'];
  const file = join(folder, `${name}.mp3`);
  const { error, status, stderr } = spawnSync(
    'lame',
    ['--quiet', ...format, '--cbr', '-b', '64', '-', file],
    { input: Buffer.from(samples.buffer) },
  );
  // If `lame` can't be started, `error` is set and there is no `stderr` to read, so `error` must
  // come first. Otherwise a status other than 0 throws the encoder's own message.
  if (error ?? status !== 0) throw error ?? new Error(stderr.toString());
}

mkdirSync(folder, { recursive: true });
/**
 * Any part of a name will do, in the same case: `Joy` makes both Joy and Joyness. Without an
 * argument, all rings are made.
 */
const [only] = process.argv.slice(2);
for (const [name, ring] of Object.entries(rings)) {
  if (only !== undefined && !name.includes(only)) continue;
  const sound = render(ring);
  // An error here ends the run, and the files already written stay.
  encode(name, sound);
  console.log(`${name}.mp3  ${(sound.length / sampleRate).toFixed(1)} s`);
}
