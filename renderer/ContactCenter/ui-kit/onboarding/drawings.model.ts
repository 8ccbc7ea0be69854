// Written by tools/icons.ts from the files in drawings/.
import type { IconDrawing } from '@ui-kit/icons/icon.model';

/**
 * Three four-pointed stars with sides that curve inwards. The large one has its centre at (9.8, 8)
 * and reaches 5.4 units each way.
 */
export const onboardingFilled: IconDrawing = {
  width: 16,
  height: 16,
  path: 'M6.8 3.8Q5.08 3.32 4.6 1.6Q4.12 3.32 2.4 3.8Q4.12 4.28 4.6 6Q5.08 4.28 6.8 3.8ZM15.2 8Q10.99 6.81 9.8 2.6Q8.61 6.81 4.4 8Q8.61 9.19 9.8 13.4Q10.99 9.19 15.2 8ZM3.5 9.3Q4.09 11.41 6.2 12Q4.09 12.59 3.5 14.7Q2.91 12.59 0.8 12Q2.91 11.41 3.5 9.3Z',
};
/**
 * Not an exact enlargement: the large star reaches 7.5 units, not 8.1.
 */
export const onboarding: IconDrawing = {
  width: 24,
  height: 24,
  path: 'M10.3 6Q8.12 5.38 7.5 3.2Q6.88 5.38 4.7 6Q6.88 6.62 7.5 8.8Q8.12 6.62 10.3 6ZM22 12Q16.15 10.35 14.5 4.5Q12.85 10.35 7 12Q12.85 13.65 14.5 19.5Q16.15 13.65 22 12ZM5.5 13.7Q6.34 16.66 9.3 17.5Q6.34 18.34 5.5 21.3Q4.66 18.34 1.7 17.5Q4.66 16.66 5.5 13.7Z',
};
