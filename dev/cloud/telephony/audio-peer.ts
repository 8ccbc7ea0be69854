import {
  type MediaStreamTrack,
  RTCPeerConnection,
  RTCRtpCodecParameters,
  type RTCRtpTransceiver,
  RtpHeader,
  RtpPacket,
  usePCMU,
} from 'werift';
import {
  type AudioEnd,
  decodeMuLaw,
  encodeMuLaw,
  type Frame,
  frameMs,
  frameSamples,
} from './sound.ts';
import { type Tone } from './telephony.model.ts';

const digits = '0123456789*#ABCD';
const telephoneEvent = new RTCRtpCodecParameters({
  mimeType: 'audio/telephone-event',
  clockRate: 8000,
  channels: 1,
  payloadType: 101,
});
const silence: Frame = new Int16Array(frameSamples);
const MU_LAW_SOUND = 0; // The payload type of the packets.
const KEY_PRESS_LENGTH = 4;
// Packets arrive in small bursts. Two buffered frames are enough to play them evenly.
const BUFFERED_FRAMES = 2;
const MAX_QUEUED_FRAMES = 8;
const LOST_AFTER_MS = 30_000;

const wrapTo16Bits = (count: number): number => count & 0xffff;
const wrapTo32Bits = (count: number): number => count >>> 0;

/** The platform's side of one softphone's audio connection. */
export class AudioPeer implements AudioEnd {
  /** The keys pressed during the call. */
  readonly tones: Tone[] = [];
  private readonly connection = new RTCPeerConnection({
    codecs: { audio: [usePCMU(), telephoneEvent], video: [] },
    // All peers are on this machine, and no outside server may be contacted.
    iceServers: [],
    iceUseDefaultStunServer: false,
    iceInterfaceAddresses: { udp4: '127.0.0.1' },
  });
  private readonly transceiver: RTCRtpTransceiver;
  private readonly receivedFrames: Frame[] = [];
  private isPlaying = false;
  private lastPacketAt = performance.now();
  private sequenceNumber = 0;
  private timestamp = 0;
  private toneTimestamp: number | null = null;

  constructor() {
    this.connection.onTrack.subscribe((track) => this.receive(track));
    this.transceiver = this.connection.addTransceiver('audio', { direction: 'sendrecv' });
  }

  /** Whether the softphone is gone. A working softphone sends packets even during silence. */
  get isLost(): boolean {
    return performance.now() - this.lastPacketAt > LOST_AFTER_MS;
  }

  async answer(offer: string): Promise<string> {
    await this.connection.setRemoteDescription({ type: 'offer', sdp: offer });
    await this.connection.setLocalDescription(await this.connection.createAnswer());
    return this.connection.localDescription?.sdp ?? '';
  }

  async offer(): Promise<string> {
    await this.connection.setLocalDescription(await this.connection.createOffer());
    return this.connection.localDescription?.sdp ?? '';
  }

  async accept(answer: string): Promise<void> {
    this.lastPacketAt = performance.now(); // No packets arrive while the softphone rings.
    await this.connection.setRemoteDescription({ type: 'answer', sdp: answer });
  }

  async close(): Promise<void> {
    await this.connection.close();
  }

  readFrame(): Frame | null {
    const isBuffering = !this.isPlaying && this.receivedFrames.length < BUFFERED_FRAMES;
    if (isBuffering) return null;
    const frame = this.receivedFrames.shift() ?? null;
    this.isPlaying = frame !== null;
    return frame;
  }

  /** Sends a frame to the softphone. Null becomes silence, because a gap would end the stream. */
  sendFrame(frame: Frame | null): void {
    if (this.connection.connectionState !== 'connected') return;
    this.sequenceNumber = wrapTo16Bits(this.sequenceNumber + 1);
    this.timestamp = wrapTo32Bits(this.timestamp + frameSamples);
    const { sequenceNumber, timestamp } = this;
    const header = new RtpHeader({ payloadType: MU_LAW_SOUND, sequenceNumber, timestamp });
    const payload = encodeMuLaw(frame ?? silence);
    void this.transceiver.sender.sendRtp(new RtpPacket(header, payload));
  }

  private receive(track: MediaStreamTrack): void {
    track.onReceiveRtp.subscribe(({ header, payload }) => {
      this.lastPacketAt = performance.now();
      if (header.payloadType === MU_LAW_SOUND) {
        this.receivedFrames.push(decodeMuLaw(payload));
        const isFarBehind = this.receivedFrames.length > MAX_QUEUED_FRAMES;
        if (isFarBehind) this.receivedFrames.splice(0, MAX_QUEUED_FRAMES - BUFFERED_FRAMES);
      } else if (payload.length === KEY_PRESS_LENGTH) {
        this.receiveTone(header.timestamp, payload);
      }
    });
  }

  /** Stores a pressed key. Each key press arrives in many packets with the same timestamp. */
  private receiveTone(timestamp: number, payload: Buffer): void {
    const digit = digits[payload.readUInt8(0)] ?? '';
    const durationInSamples = payload.readUInt16BE(2);
    const ms = (durationInSamples / frameSamples) * frameMs;
    const isSameKeyPress = timestamp === this.toneTimestamp;
    const lastTone = this.tones.at(-1);
    if (isSameKeyPress && lastTone) lastTone.ms = Math.max(lastTone.ms, ms);
    else this.tones.push({ digit, ms });
    this.toneTimestamp = timestamp;
  }
}
