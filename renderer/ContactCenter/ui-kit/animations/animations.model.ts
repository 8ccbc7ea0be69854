/** The duration of the fades in `styles/_animations.scss`. */
export const defaultAnimationDurationMs = 200;
