/** "linear" icons have thin outlines. "filled" icons have solid shapes or bolder lines. */
export type IconType = 'linear' | 'filled';

export type IconDrawing = {
  width: number;
  height: number;
  /** The shape of the icon, as the data of a single SVG path. */
  path: string;
  /** Set only for icons with a fixed colour. */
  color?: string;
};
