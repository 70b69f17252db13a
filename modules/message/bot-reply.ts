import { z } from '#core/zod.ts'
import { askStates } from '../ask/data.ts'

const text = z.string()
const list = <Item extends z.ZodType>(item: Item) => z.array(item).readonly()

const AskOption = z.object({
  value: text,
  label: text,
  consequence: text.optional(),
  recommended: z.boolean().optional(),
})

export type PlanStep = z.output<typeof PlanStep>
const PlanStep = z.object({ text, status: z.enum(['done', 'active', 'pending', 'queued']) })

export type ReplyPart = z.output<typeof ReplyPart>
const ReplyPart = z.discriminatedUnion('type', [
  z.object({ type: z.literal('text'), text }),
  z.object({
    type: z.literal('step'),
    /** Such as `exec` or `web.fetch`. */
    tool: text,
    arg: text.optional(),
    status: z.enum(['running', 'stopped', 'done', 'error']),
    output: text.optional(),
    did: text.optional(),
    doing: text.optional(),
  }),
  z.object({
    type: z.literal('ask'),
    id: text,
    request: text,
    reason: text.optional(),
    options: list(AskOption),
    status: z.enum(askStates),
    value: text.optional(),
    by: text.optional(),
    outcome: text.optional(),
  }),
  z.object({
    type: z.literal('approval'),
    /** The ask that is answered by it. */
    key: text,
    what: text,
    command: text.optional(),
    why: text.optional(),
    /** `pending` or `approved`. Any other means declined. */
    status: text,
    by: text.optional(),
    unasked: z.boolean().optional(),
  }),
  z.object({ type: z.literal('plan'), steps: list(PlanStep) }),
  z.object({
    type: z.literal('profile'),
    name: text,
    face: text,
    job: text,
    tone: text,
    place: text.optional(),
    /** `draft` until the bot is made. */
    status: text,
    link: text.optional(),
  }),
  z.object({ type: z.literal('preview'), title: text, url: text, gone: z.boolean().optional() }),
  /** A page of the server as `app:<page>`, or an address. */
  z.object({ type: z.literal('open'), link: text, label: text }),
  /** Messages of a surface that the bot draws, checked where it is drawn. */
  z.object({ type: z.literal('ui'), messages: list(z.unknown()) }),
  z.object({ type: z.literal('screen') }),
])

export type ReplyPartOf<Type extends ReplyPart['type']> = Extract<ReplyPart, { type: Type }>

/** What a bot answers, as its message carries it. It grows while the bot works. */
export type BotReply = z.output<typeof BotReply>
export const BotReply = z.object({
  status: z.enum(['thinking', 'streaming', 'done', 'error']),
  /** Newer backends may send parts that we don't know. */
  parts: list(z.unknown()).transform((parts): readonly ReplyPart[] =>
    parts.flatMap(part => ReplyPart.safeParse(part).data ?? []),
  ),
  /** Name and id of the person whom the bot works for. */
  for: text,
  for_id: text,
  /** Which model answered, and why. */
  routing: z.object({ model: text, fallback: z.boolean().optional(), reason: text.optional() }).optional(),
  model: text.optional(),
  /** One of the place's own workers answers, not a bot. */
  helper: z.enum(['coordinator', 'thread', 'setup']).optional(),
  error: text.optional(),
  /** It failed on a limit of the plan. */
  cap: z.boolean().optional(),
  stopped: z.object({ by: text }).optional(),
  undo: z.enum(['ready', 'undoing', 'done']).optional(),
  /** The payer is over their plan: these allowances are used up, or the credits run low. */
  crossed: z
    .object({
      payer: text,
      ai: z.boolean().optional(),
      sandbox: z.boolean().optional(),
      credits: z.boolean().optional(),
      low: z.boolean().optional(),
    })
    .optional(),
  /** When the bot last showed that it is alive, in epoch milliseconds. */
  beat: z.number().optional(),
})
