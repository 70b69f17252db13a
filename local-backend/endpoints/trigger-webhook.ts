import { createHash, timingSafeEqual } from 'node:crypto'
import { z } from '#core/zod.ts'
import type { Trigger } from '#modules/trigger/data.ts'
import { fire } from '../actors/triggers.ts'
import { triggers } from '../places/triggers.ts'
import type { MakeChange } from '../server/change.ts'
import { Refusal, type Routes } from '../server/endpoint.ts'
import { plainEndpoint } from './plain.ts'

/** Called from outside, by whoever has the token of a webhook. Whether there is such a trigger stays unsaid. */
export const triggerWebhookRoutes = (change: MakeChange): Routes => ({
  'POST /api/trigger-webhook': plainEndpoint(z.object({ triggerId: z.string() }), ({ triggerId }, { token = '' }) =>
    change(context => {
      const known = triggers.rows(context.store).get(triggerId)
      if (!known || !opens(token, known)) throw new Refusal(401, 'UNAUTHENTICATED', 'This token opens no such trigger')
      const { id, outcome } = fire(context, known, { cause: `webhook:${context.newId()}`, firedBy: 'webhook' })
      return { data: { id, outcome } }
    }),
  ),
})

function opens(token: string, { kind, source }: Trigger): boolean {
  if (kind !== 'webhook' || !source || !token) return false
  const wanted = Buffer.from(source.key, 'hex')
  const given = createHash(wanted.length === SHA384_BYTES ? 'sha384' : 'sha512')
    .update(token)
    .digest()
  return given.length === wanted.length && timingSafeEqual(given, wanted)
}

const SHA384_BYTES = 48
