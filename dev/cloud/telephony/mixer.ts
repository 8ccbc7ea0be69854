import { type ControlState, hears, type Seat } from './call-control.ts';
import { type AudioEnd, type Frame, holdMusic, loudness, mix, ringbackTone } from './sound.ts';

export type Participant = { seat: Seat; name: string; end: AudioEnd };

const fadePerFrame = 0.95; // After a second of silence, the level is below a tenth.

/** Mixes the sound for each participant of a call, and measures how loud each speaker is. */
export class Mixer {
  /** How loudly each listener hears each speaker, from 0 to 1. */
  readonly heard: Record<string, Record<string, number>> = {};
  private readonly music = holdMusic();
  private readonly ringback = ringbackTone();

  /** Passes the next 20 ms of sound between the participants. */
  tick(state: ControlState, participants: Participant[]): void {
    const spoken = participants.map(({ end }) => end.speak());
    const music = this.music();
    const ringback = this.ringback();
    for (const name of Object.keys(this.heard)) {
      if (!participants.some((listener) => listener.name === name)) delete this.heard[name];
    }
    for (const listener of participants) {
      const speakers = participants.filter(
        (speaker) => speaker !== listener && hears(state, listener.seat, speaker.seat),
      );
      const frames = speakers.map((speaker) => spoken[participants.indexOf(speaker)] ?? null);
      this.measure(listener, speakers, frames);
      if (speakers.length > 0) listener.end.hear(mix(frames));
      else listener.end.hear(selectWaitingSound(state, listener.seat, music, ringback));
    }
  }

  private measure({ name }: Participant, speakers: Participant[], frames: (Frame | null)[]): void {
    const previousLevels = this.heard[name] ?? {};
    const faded = Object.entries(previousLevels).map(([speaker, level]) => [
      speaker,
      level * fadePerFrame,
    ]);
    const now: Record<string, number> = Object.fromEntries(faded);
    speakers.forEach((speaker, index) => {
      now[speaker.name] = Math.max(now[speaker.name] ?? 0, loudness(frames[index] ?? null));
    });
    this.heard[name] = now;
  }
}

function selectWaitingSound(
  state: ControlState,
  seat: Seat,
  music: Frame,
  ringback: Frame,
): Frame | null {
  if (seat === 'main' || seat === 'consultant') return music;
  const isCalling = state === 'dialing' || state === 'callingConsultant';
  return seat === 'agent' && isCalling ? ringback : null;
}
