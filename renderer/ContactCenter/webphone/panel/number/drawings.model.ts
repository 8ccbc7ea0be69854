// Written by tools/icons.ts from the files in drawings/.
import type { IconDrawing } from '@ui-kit/icons/icon.model';

/**
 * Change the source drawing rather than this path, because the next run of the tool would
 * overwrite it. IconBrickComponent registers it as its filled type.
 */
export const brickFilled: IconDrawing = {
  width: 16,
  height: 16,
  path: 'M8 1.5Q10.69 1.5 12.6 3.4Q14.5 5.31 14.5 8Q14.5 10.69 12.6 12.6Q10.69 14.5 8 14.5Q5.31 14.5 3.4 12.6Q1.5 10.69 1.5 8Q1.5 5.31 3.4 3.4Q5.31 1.5 8 1.5L8 1.5ZM8 2.9Q5.89 2.9 4.39 4.39Q2.9 5.89 2.9 8Q2.9 10.11 4.39 11.61Q5.89 13.1 8 13.1Q10.11 13.1 11.61 11.61Q13.1 10.11 13.1 8Q13.1 5.89 11.61 4.39Q10.11 2.9 8 2.9L8 2.9ZM11.1 7L4.9 7A1 1 0 0 0 3.9 8A1 1 0 0 0 4.9 9L11.1 9A1 1 0 0 0 12.1 8A1 1 0 0 0 11.1 7Z',
};
