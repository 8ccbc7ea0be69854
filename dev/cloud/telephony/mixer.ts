import { type ControlState, canHear, type Seat } from './call-control.ts';
import { type AudioEnd, type Frame, holdMusic, loudness, mix, ringbackTone } from './sound.ts';

export type Participant = { seat: Seat; name: string; end: AudioEnd };

const fadePerFrame = 0.95; // Within a second of silence, the level falls to less than a tenth.

/** Mixes the sound for each participant of a call, and measures how loud each speaker is. */
export class Mixer {
  /** How loudly each listener hears each speaker, from 0 to 1. */
  readonly heard: Record<string, Record<string, number>> = {};
  private readonly music = holdMusic();
  private readonly ringback = ringbackTone();

  /** Transmits the next 20 ms of sound between the participants. */
  tick(state: ControlState, participants: Participant[]): void {
    const spokenFrames = participants.map(({ end }) => end.readFrame());
    const music = this.music();
    const ringback = this.ringback();
    for (const name of Object.keys(this.heard)) {
      const isStillListening = participants.some((listener) => listener.name === name);
      if (!isStillListening) delete this.heard[name];
    }
    for (const listener of participants) {
      const speakers = participants.filter(
        (speaker) => speaker !== listener && canHear(state, listener.seat, speaker.seat),
      );
      const frames = speakers.map((speaker) => spokenFrames[participants.indexOf(speaker)] ?? null);
      this.measureLevels(listener, speakers, frames);
      if (speakers.length > 0) listener.end.sendFrame(mix(frames));
      else listener.end.sendFrame(selectWaitingSound(state, listener.seat, music, ringback));
    }
  }

  private measureLevels(
    { name }: Participant,
    speakers: Participant[],
    frames: (Frame | null)[],
  ): void {
    const levels: Record<string, number> = {};
    for (const [speakerName, previousLevel] of Object.entries(this.heard[name] ?? {})) {
      levels[speakerName] = previousLevel * fadePerFrame;
    }
    for (const [index, speaker] of speakers.entries()) {
      const currentLevel = loudness(frames[index] ?? null);
      levels[speaker.name] = Math.max(levels[speaker.name] ?? 0, currentLevel);
    }
    this.heard[name] = levels;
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
