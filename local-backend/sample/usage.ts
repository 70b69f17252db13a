import { recordUsage } from '../places/usage.ts'
import { workThreads } from '../places/work-threads.ts'
import { threadPlaceId } from '#modules/project/place.ts'
import type { Sample } from './parts.ts'
import type { Name } from './people.ts'

const STEPS: readonly (readonly [by: Name, hoursAgo: number, model: string, tokens: number])[] = [
  ['jonas', 90, 'anthropic/claude-sonnet-5.5', 48_200],
  ['tom', 71, 'anthropic/claude-sonnet-5.5', 112_900],
  ['tom', 70, 'openai/gpt-5.4-mini', 9_400],
  ['priya', 49, 'anthropic/claude-haiku-5.5', 21_700],
  ['mara', 26, 'anthropic/claude-haiku-5.5', 6_300],
  ['tom', 3, 'anthropic/claude-sonnet-5.5', 87_500],
]

/** In dollars a million tokens, whichever the model. */
const PRICE = 3

/** What the project's coordinator and threads used on models, turn by turn. */
export function fillUsage({ change, projectId, idOf, hoursAgo }: Sample) {
  const threads = change(({ store }) =>
    [...workThreads.rows(store).values()].filter(row => row.projectId === projectId),
  )
  for (const [index, [by, hours, model, totalTokens]] of STEPS.entries()) {
    // Every other turn is the coordinator's.
    const thread = index % 2 ? threads[index % threads.length] : undefined
    const outputTokens = Math.round(totalTokens / 12)
    const at = hoursAgo(hours)
    change(
      context =>
        recordUsage(context, {
          stepId: `sample:step:${index}`,
          userId: idOf(by),
          projectId,
          placeId: thread ? threadPlaceId(projectId, thread.id) : projectId,
          sessionId: thread ? thread.id : `coordinator:${projectId}`,
          model,
          amounts: {
            inputTokens: totalTokens - outputTokens,
            outputTokens,
            totalTokens,
            cost: ((totalTokens * PRICE) / 1_000_000).toFixed(4),
          },
          at: at.toISOString(),
        }),
      at,
    )
  }
}
