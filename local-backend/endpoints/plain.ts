import { z } from '#core/zod.ts'
import { json, Refusal, type Ask, type Endpoint } from '../server/endpoint.ts'

/** An endpoint outside the contracts. It answers what `work` gives, or `{ error: { message, code } }`. */
export const plainEndpoint =
  <Input>(schema: z.ZodType<Input>, work: (input: Input, ask: Ask) => unknown): Endpoint =>
  async ask => {
    try {
      return json(work(schema.parse(await ask.json()), ask))
    } catch (error) {
      if (error instanceof z.ZodError) return failure(400, 'INVALID_INPUT', 'That request isn’t valid')
      if (error instanceof Refusal) return failure(error.status, error.code, error.message)
      throw error
    }
  }

const failure = (status: number, code: string, message: string) => json({ error: { message, code } }, { status })
