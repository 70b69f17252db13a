import type { z } from '#core/zod.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'
import { type GifAnswer, unreachable } from './gif-provider.ts'

/** Later times in seconds lie beyond the year 30000. */
const FIRST_MILLISECONDS = 1e12

type Request<Answer, Value> = {
  readonly url: string
  readonly params: Readonly<Record<string, string | number>>
  readonly answer: z.ZodType<Answer>
  readonly convert: (answer: Answer) => Value
  readonly signal?: AbortSignal
}

/** Asks a provider. Only an abort throws. */
export async function fetchGifPage<Answer, Value>(request: Request<Answer, Value>): Promise<GifAnswer<Value>> {
  const { url, params, answer, convert, signal } = request
  const query = new URLSearchParams(Object.entries(params).map(([name, value]) => [name, String(value)]))
  try {
    const response = await fetchInSession(`${url}?${query}`, { signal })
    if (response.status === 429) return limitOf(response.headers)
    if (!response.ok) return unreachable
    const body = answer.safeParse(await response.json())
    return body.success ? { kind: 'ok', value: convert(body.data) } : unreachable
  } catch (error) {
    if (signal?.aborted) throw error
    return unreachable
  }
}

function limitOf(headers: Headers): GifAnswer<never> {
  const seconds = positive(headers.get('retry-after'))
  if (seconds) return { kind: 'limit', backAt: Date.now() + seconds * 1000 }
  const time = positive(headers.get('x-ratelimit-reset'))
  return time ? { kind: 'limit', backAt: time > FIRST_MILLISECONDS ? time : time * 1000 } : { kind: 'limit' }
}

function positive(text: string | null): number | undefined {
  const value = Number(text)
  return Number.isFinite(value) && value > 0 ? value : undefined
}
