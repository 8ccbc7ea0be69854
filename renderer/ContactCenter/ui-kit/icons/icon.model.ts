/** "linear": outlines and thin lines; "filled": solid shapes or heavier lines. */
export type IconType = 'linear' | 'filled';

export type IconDrawing = {
  width: number;
  height: number;
  /** One filled outline; its holes let the background through. */
  path: string;
  /** Only where the icon keeps a colour of its own, whatever surrounds it. */
  color?: string;
};
