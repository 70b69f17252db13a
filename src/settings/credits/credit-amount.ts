/** Credits are bought and moved in steps of so many dollars. */
export const CREDIT_STEP = 20
export const MAX_CREDITS = 500
export const CREDIT_RANGE = { min: CREDIT_STEP, max: MAX_CREDITS, step: CREDIT_STEP }

export const CREDIT_HINT = 'From $20, in steps of $20.'

/** The dollars that are sent for those that were entered. */
export const toCreditDollars = (entered: number): number =>
  Math.max(CREDIT_STEP, Math.round(entered / CREDIT_STEP) * CREDIT_STEP)
