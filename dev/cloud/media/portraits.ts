/**
 * Builds a cartoon portrait as SVG text from a user's numeric id, without stored images or random
 * numbers. The palettes and path lists hold the options; drawPortrait derives an index into a list
 * from the id, then paints the chosen parts in layers. Adding, removing or reordering options
 * therefore changes the faces of existing users.
 */
type Person = { id: number };

const grounds = [
  '#d7ecf4',
  '#e6fd9e',
  '#e3dafb',
  '#fde3d6',
  '#d5f0e4',
  '#fdeeb9',
  '#dde3e9',
  '#fdd3e1',
];
const lightSkins = ['#f3cfb4', '#e8b592', '#f7dcc8'];
const darkSkins = ['#c98e66', '#9c6644', '#6f4630'];
const skins = [...lightSkins, ...darkSkins];
const hairs = ['#2b211c', '#4a3325', '#1d1a22', '#8b8f96', '#7a4e2d', '#b67a3f', '#a63f2b'];
/**
 * Takes the first three hair colors, so new colors belong after them unless they also suit dark
 * skin.
 */
const darkHairs = hairs.slice(0, 3);
const clothes = [
  '#754ce7',
  '#112336',
  '#02b5c5',
  '#ff6d3f',
  '#64820e',
  '#2f7fd6',
  '#d21a5c',
  '#536274',
];

const shortHair = [
  'M27 38c-2-17 8-24 21-24s23 7 21 24c-3-8-6-11-10-13-8 3-20 3-27 1-3 3-4 7-5 12z',
  'M28 36c-1-14 8-21 20-21s21 7 20 21c-2-6-4-9-7-10-9 1-17 1-26 0-3 1-5 4-7 10z',
  'M29 33c1-12 8-17 19-17s18 5 19 17c-2-4-4-6-6-7-8-2-18-2-26 0-2 1-4 3-6 7z',
];

/** Each hairstyle has two SVG paths: one drawn behind the face, and one in front of the face. */
const longHair: [back: string, front: string][] = [
  [
    'M25 66c-5-18-6-52 23-52s28 34 23 52c-8 4-38 4-46 0z',
    'M28 40c0-12 7-18 20-19 12 1 20 8 20 19-6-3-9-7-11-12-6 7-18 10-29 12z',
  ],
  [
    'M30 30a8 8 0 1 1 4-15c3-3 9-5 14-5s11 2 14 5a8 8 0 1 1 4 15z',
    'M28 38c-1-15 8-22 20-22s21 7 20 22c-4-9-10-13-20-13s-16 4-20 13z',
  ],
  [
    'M26 54c-4-24 2-40 22-40s26 16 22 40c-3 3-6 4-9 4H35c-3 0-6-1-9-4z',
    'M28 42c-1-14 6-22 20-22s21 8 20 22c-3-8-6-12-9-14H37c-3 2-6 6-9 14z',
  ],
];

const glasses =
  '<g fill="none" stroke="#2e3b4b" stroke-width="1.8"><circle cx="40" cy="43" r="5.6"/><circle cx="56" cy="43" r="5.6"/><path d="M45.600 42h4.800"/></g>';
const beard = 'M31 46c0 14 7 21 17 21s17-7 17-21c-2 5-4 7-8 7-3-2-15-2-18 0-4 0-6-2-8-7z';

/**
 * Always draws the same face for the same id. Users with an even id have women's names, so their
 * portraits show women.
 */
export function drawPortrait({ id }: Person): string {
  // Turns id and seed into a whole number from 0 to 1000 and wraps it to the list's length. For id
  // 1, the skin seed 3.1 gives 41, and 41 % 6 is 5, the last skin. Different seeds keep features
  // such as hair and clothes from changing in step.
  const pick = <T>(options: T[], seed: number): T | undefined =>
    options[Math.floor(Math.abs(Math.sin(id * seed)) * 1000) % options.length];
  const skin = pick(skins, 3.1) ?? '';
  const hasDarkSkin = darkSkins.includes(skin);
  const hair = pick(hasDarkSkin ? darkHairs : hairs, 5.3);
  const isWoman = id % 2 === 0;
  const [hairBehindFace = '', hairOverFace = ''] = isWoman
    ? (pick(longHair, 7.7) ?? [])
    : ['', pick(shortHair, 7.7)];
  // Odd multiples of 3 get a beard: 3, 9, 15. Glasses go to ids like 1, 5 and 9, which are odd
  // too, so id 9 has both.
  const hasBeard = !isWoman && id % 3 === 0;
  // SVG paints in document order, so the back hair must come before the face and the front hair
  // after it.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96">
<rect width="96" height="96" fill="${pick(grounds, 1.7)}"/>
<path d="${hairBehindFace}" fill="${hair}"/>
<path d="M14 98c0-20 14-28 34-28s34 8 34 28z" fill="${pick(clothes, 2.3)}"/>
<path d="M40 58h16v12c0 5-4 8-8 8s-8-3-8-8z" fill="${skin}"/>
<path d="M40 63c4 5 12 5 16 0v3c-4 5-12 5-16 0z" opacity=".16"/>
<ellipse cx="48" cy="44" rx="18" ry="22" fill="${skin}"/>
${hasBeard ? `<path d="${beard}" fill="${hair}"/>` : ''}
<path d="${hairOverFace}" fill="${hair}"/>
<g fill="#1b2b3c"><circle cx="40" cy="43" r="2"/><circle cx="56" cy="43" r="2"/></g>
<path d="M42 54c3 3.500 9 3.500 12 0" fill="none" stroke="${hasBeard ? '#fff' : '#7d3b34'}" stroke-width="2" stroke-linecap="round"/>
${id % 4 === 1 ? glasses : ''}
</svg>`;
}
