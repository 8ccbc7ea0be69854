import { TestBed } from '@angular/core/testing';
import { WebphoneAudioController } from './controllers/webphone-audio.controller';
import { RINGTONES } from './state/ringtone.model';
import { WebphoneStateQuery } from './state/webphone-state.query';
import { telephony } from './testing/telephony';
import { TestWebphone } from './testing/test-engine';

const [first, second, third] = ['+15125554001', '+15125554002', '+15125554003'] as const;
const [own, other] = RINGTONES.map(({ file }) => file);
const [waiting, preview] = ['CallWaiting.mp3', 'Campaign.mp3'];

class Listener {
  /** The files that have been started, in order. */
  readonly rings: string[] = [];

  constructor(readonly webphone: TestWebphone) {
    const player = TestBed.inject(WebphoneStateQuery).getValue().audioElement!;
    player.addEventListener('play', () => this.rings.push(player.src.split('/').at(-1)!));
  }

  async hearCall(from: string): Promise<void> {
    const { userGuid } = this.webphone.session;
    await telephony.placeCall({ userGuid, from, businessNumber: '+15125550100' });
    await expect.poll(() => this.webphone.active?.startedParty?.number).toBe(from);
  }

  async hearPreview(record: number): Promise<void> {
    const { userGuid } = this.webphone.session;
    const campaignName = 'Maintenance plan renewals';
    await telephony.placeCampaignCall({ userGuid, campaignName, record });
  }

  async expectRings(...rings: (string | undefined)[]): Promise<void> {
    await expect.poll(() => this.rings).toEqual(rings);
  }
}

it('rings until nobody waits, softly beside other calls, and at once with another ring', async () => {
  const listener = new Listener(await TestWebphone.open(15));
  const { webphone } = listener;
  await listener.hearCall(first);
  await listener.expectRings(own);
  await listener.hearCall(second);
  await listener.expectRings(own, waiting);
  await listener.hearCall(third);
  await telephony.leave(first);
  await telephony.leave(second);
  await listener.expectRings(own, waiting, own);
  await TestBed.inject(WebphoneAudioController).setRing(RINGTONES[1]!);
  await listener.expectRings(own, waiting, own, other);
  await telephony.leave(third);
  await expect.poll(() => webphone.isRinging).toBe(false);
}, 60_000);

it('announces a preview once, and rings on for a caller who waits', async () => {
  const listener = new Listener(await TestWebphone.open(16));
  const { webphone } = listener;
  await listener.hearCall(first);
  await listener.expectRings(own);
  await listener.hearPreview(1);
  await listener.expectRings(own, preview, waiting);
  await telephony.leave(first);
  await expect.poll(() => webphone.isRinging).toBe(false);

  await listener.hearCall(second);
  await listener.expectRings(own, preview, waiting, waiting);
  await telephony.leave(second);
  await expect.poll(() => webphone.isRinging).toBe(false);
  expect(listener.rings).toEqual([own, preview, waiting, waiting]);
}, 60_000);
