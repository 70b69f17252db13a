const COEFFICIENT = 0.55
/** Pulled this far, the band gives the same as pulled for ever. */
const ALMOST_ALL = 0.999999

/** How far something follows that is pulled past its end: ever less, and never as far as the limit. */
export const rubberBandOffset = (pulled: number, limit: number, coefficient = COEFFICIENT): number =>
  pulled <= 0 ? 0 : (1 - 1 / ((pulled * coefficient) / limit + 1)) * limit

/** How far it must have been pulled to be that far past its end. */
export const rubberBandInverse = (offset: number, limit: number, coefficient = COEFFICIENT): number =>
  offset <= 0 ? 0 : ((1 / (1 - Math.min(offset / limit, ALMOST_ALL)) - 1) * limit) / coefficient

/** Which part of the pull's speed it has there. */
export const rubberBandSlope = (pulled: number, limit: number, coefficient = COEFFICIENT): number =>
  pulled <= 0 ? 1 : coefficient / ((pulled * coefficient) / limit + 1) ** 2
