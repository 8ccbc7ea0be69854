/** `file` is the name of a file in the ringtone folder. `name` is what the user sees. */
export type Ringtone = { readonly file: string; readonly name: string };

/** The ringtones that the user can choose from. The first one is the default. */
export const RINGTONES: readonly Ringtone[] = [
  { file: '00_Ringtone_Default.mp3', name: 'Default' },
  { file: '01_Ringtone_High.mp3', name: 'High' },
  { file: '02_Ringtone_Marimba.mp3', name: 'Marimba' },
  { file: '03_Ringtone_Joy.mp3', name: 'Joy' },
  { file: '04_Ringtone_Vibro.mp3', name: 'Vibro' },
  { file: '05_Ringtone_Gladness.mp3', name: 'Gladness' },
  { file: '06_Ringtone_mosquito.mp3', name: 'Mosquito' },
  { file: '07_Ringtone_Low.mp3', name: 'Low' },
  { file: '08_Ringtone_Deskphone.mp3', name: 'Deskphone' },
  { file: '09_Ringtone_Crystal.mp3', name: 'Crystal' },
  { file: '10_Ringtone_River.mp3', name: 'River' },
  { file: '11_Ringtone_Tictac.mp3', name: 'Tictac' },
  { file: '12_Ringtone_Happy.mp3', name: 'Happy' },
  { file: '13_Ringtone_TruePhone.mp3', name: 'TruePhone' },
  { file: '14_Ringtone_Bonus.mp3', name: 'Bonus' },
  { file: '15_Ringtone_ChristmasDay.mp3', name: 'Christmas Day' },
  { file: '16_Ringtone_JingleBells.mp3', name: 'Jingle Bells' },
  { file: '17_Ringtone_Clouds.mp3', name: 'Clouds' },
  { file: '18_Ringtone_Joyness.mp3', name: 'Joyness' },
  { file: '19_Ringtone_Magical.mp3', name: 'Magical' },
  { file: '20_Ringtone_Mountain.mp3', name: 'Mountain' },
  { file: '21_Ringtone_Sunny.mp3', name: 'Sunny' },
];

/**
 * This ring and the next two aren't in `RINGTONES`, so the user can't choose them and
 * `findRingByName` doesn't find them. If the configuration names one of these files as the user's
 * ringtone, the store saves the default ring instead.
 */
export const CALL_WAITING_RING: Ringtone = { file: 'CallWaiting.mp3', name: 'Call Waiting' };
export const CAMPAIGN_RING: Ringtone = { file: 'Campaign.mp3', name: 'Outbound campaign' };
export const AUTO_ANSWER_RING: Ringtone = { file: 'AutoAnswer.mp3', name: 'Auto answer' };

/**
 * The match is exact and case-sensitive: "Mosquito" finds `06_Ringtone_mosquito.mp3`, but
 * "mosquito" gives undefined. The store refers to ringtones by `name`, so a changed name must be
 * changed there too. If "Default" were renamed only in the list, the default ring would no longer
 * be found.
 */
export const findRingByName = (name: string): Ringtone | undefined =>
  RINGTONES.find((ring) => ring.name === name);
