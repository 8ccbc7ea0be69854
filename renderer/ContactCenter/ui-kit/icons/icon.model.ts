/** "linear" icons have thin outlines, "filled" ones solid shapes or bolder lines. */
export type IconType = 'linear' | 'filled';

export type IconDrawing = {
  width: number;
  height: number;
  /** A single filled path. */
  path: string;
  /** Set only for icons with a fixed colour. */
  color?: string;
};
