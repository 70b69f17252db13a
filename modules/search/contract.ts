import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { filledText, id } from '../fields.ts'
import { offeredFreely } from '../offered.ts'
import { CardHit, Hit, MessageHit, Page, PersonHit, PlaceHit, ThreadHit } from './data.ts'

export const search = defineContract({
  name: 'search',
  description:
    'Finding things: messages by their words, cards and threads across readable projects, and people and places by name, only where the caller can read.',
  data: { MessageHit, PersonHit, PlaceHit, CardHit, ThreadHit, Hit, Page },
  commands: {
    search: {
      ...offeredFreely,
      description:
        'Find messages by their words, cards by issue key or words, threads by title, or people and places of a server by name. A hit is shown only when the caller can read its place or project.',
      effect: 'read',
      input: z.object({
        placeId: z
          .string()
          .regex(/^(channel|dm|server|project):.+$/)
          .describe(
            'Where to search: one place (`channel:<id>`, `dm:<id>`, or `project:<id>`), or a whole server (`server:<id>`), which takes in each of its readable places and projects',
          ),
        text: filledText(200),
        kind: z
          .enum(['message', 'person', 'place', 'card', 'thread'])
          .default('message')
          .describe(
            'What to find. `person` and `place` require `server:<id>`; `card` and `thread` accept `server:<id>` or `project:<id>`',
          ),
        timeZone: filledText(64)
          .optional()
          .describe(
            'In which `before:`, `after:` and `during:` take their days, such as `Europe/Lisbon`. UTC by default',
          ),
        cursor: id.optional(),
        limit: z
          .number()
          .min(1)
          .max(25)
          .default(10)
          .describe(
            'Hits in a page. Ten by default, so a tool call stays small; a screen asks for 25. Pass the same limit with each cursor',
          ),
      }),
      output: Page,
      errors: {
        NOT_FOUND: { status: 404, message: 'No such place, or you can’t read it' },
        INVALID_CURSOR: { status: 400, message: 'This cursor didn’t come from a page of this search' },
      },
      capability: 'search.read',
      example: { placeId: 'server:s-1', text: 'launch plan' },
    },
  },
  events: {},
})
