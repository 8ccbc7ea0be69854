/** How long the fades of `styles/_animations.scss` take, for what has to keep time with them. */
export const defaultAnimationDurationMs = 200;
