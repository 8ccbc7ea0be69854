/*
 * Checks which ringtone plays as calls come and go, by recording each start of the softphone's one
 * audio player. Callers are simulated in the local cloud, and the tests compare the whole list of
 * rings after every step, so an unexpected extra ring shows up as well as a missing one.
 */
import { TestBed } from '@angular/core/testing';
import { WebphoneAudioController } from './controllers/webphone-audio.controller';
import { RINGTONES } from './state/ringtone.model';
import { WebphoneStateQuery } from './state/webphone-state.query';
import { telephony } from './testing/telephony';
import { TestWebphone } from './testing/test-engine';

const [firstCaller, secondCaller, thirdCaller] = [
  '+15125554001',
  '+15125554002',
  '+15125554003',
] as const;
/**
 * The first ringtone is expected to be the user's current choice; the second is chosen during the
 * first test.
 */
const [ownRing, otherRing] = RINGTONES.map(({ file }) => file);
const [callWaitingRing, campaignRing] = ['CallWaiting.mp3', 'Campaign.mp3'];

class Listener {
  /** The ringtone files that were started, in order. */
  readonly rings: string[] = [];

  constructor(readonly webphone: TestWebphone) {
    // Create the listener before the first call, because earlier rings are not recorded.
    const player = TestBed.inject(WebphoneStateQuery).getValue().audioElement!;
    // The player changes its source between rings, so the file name is read at the moment of
    // playing. 'sounds/CallWaiting.mp3' is recorded as 'CallWaiting.mp3'.
    player.addEventListener('play', () => this.rings.push(player.src.split('/').at(-1)!));
  }

  async hearCall(from: string): Promise<void> {
    const { userGuid } = this.webphone.session;
    await telephony.placeCall({ userGuid, from, businessNumber: '+15125550100' });
    // Waits until the new call is the active one, so that calls arrive in a known order.
    await expect.poll(() => this.webphone.active?.startedParty?.number).toBe(from);
  }

  async hearPreview(record: number): Promise<void> {
    const { userGuid } = this.webphone.session;
    const campaignName = 'Maintenance plan renewals';
    await telephony.placeCampaignCall({ userGuid, campaignName, record });
  }

  async expectRings(...rings: (string | undefined)[]): Promise<void> {
    // Compares the full history, so each check repeats the rings of the earlier ones.
    await expect.poll(() => this.rings).toEqual(rings);
  }
}

it('rings while any call is unanswered, and changes the ring for a second call or a new choice', async () => {
  const listener = new Listener(await TestWebphone.open(15));
  const { webphone } = listener;
  await listener.hearCall(firstCaller);
  await listener.expectRings(ownRing);
  await listener.hearCall(secondCaller);
  await listener.expectRings(ownRing, callWaitingRing);
  // The third call starts no new ring, because the call waiting ring is already playing.
  await listener.hearCall(thirdCaller);
  await telephony.leave(firstCaller);
  await telephony.leave(secondCaller);
  // With only the third caller left, the user's own ring returns.
  await listener.expectRings(ownRing, callWaitingRing, ownRing);
  // The new choice applies to the call that is ringing now, not just to the next one.
  await TestBed.inject(WebphoneAudioController).setRing(RINGTONES[1]!);
  await listener.expectRings(ownRing, callWaitingRing, ownRing, otherRing);
  await telephony.leave(thirdCaller);
  await expect.poll(() => webphone.isRinging).toBe(false);
}, 60_000);

it('plays the campaign ring once for a preview, and then rings again for the other caller', async () => {
  const listener = new Listener(await TestWebphone.open(16));
  const { webphone } = listener;
  await listener.hearCall(firstCaller);
  await listener.expectRings(ownRing);
  await listener.hearPreview(1);
  // The campaign ring interrupts the first caller's ring. Then the call waiting ring takes over,
  // since the preview is now a second call.
  await listener.expectRings(ownRing, campaignRing, callWaitingRing);
  await telephony.leave(firstCaller);
  // The preview has not been ended, but it does not keep the phone ringing on its own.
  await expect.poll(() => webphone.isRinging).toBe(false);

  await listener.hearCall(secondCaller);
  // The open preview makes even this single caller ring as a waiting call.
  await listener.expectRings(ownRing, campaignRing, callWaitingRing, callWaitingRing);
  await telephony.leave(secondCaller);
  await expect.poll(() => webphone.isRinging).toBe(false);
  // Checked once more after the ringing has stopped, to show that no further ring followed.
  expect(listener.rings).toEqual([ownRing, campaignRing, callWaitingRing, callWaitingRing]);
}, 60_000);
