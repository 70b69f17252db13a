/** How many of the positions lie before the given one; `reversed` where they run the other way. */
export const insertionIndex = (positions: readonly number[], position: number, { reversed = false } = {}): number =>
  positions.filter(other => (reversed ? other > position : other < position)).length
