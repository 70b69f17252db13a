import { review } from '#modules/review/contract.ts'
import { reviews, rounds } from '../places/reviews.ts'
import { notAllowed } from '../server/endpoint.ts'
import { defineHandlers } from '../server/handlers.ts'

export const reviewModule = defineHandlers(review, {
  // Reviews are played here, and no review thread calls.
  begin() {
    throw notAllowed()
  },
  report(_, { refuse }) {
    throw refuse('NOT_THE_REVIEWER')
  },

  get: (on, context) => ({ review: reviews.get(on, context), rounds: rounds.list(on, context).reverse() }),

  remove(on, context) {
    const gone = rounds.list(on, context)
    for (const { id } of gone) rounds.rows(context.store).remove(id)
    const { removed } = reviews.remove(on, context)
    return { removed: removed + gone.length }
  },
})
