import type { ModuleClient } from '#frontend/live/module-client.ts'
import type { ChatPlaceId } from '#modules/fields.ts'
import type { Message } from '#modules/message/data.ts'
import { callContract, message } from '#src/backend/backend.ts'
import { cutText } from '#src/lib/cut-text.ts'

const READ = { catchUp: 50, brief: 30 } as const
const MAX_BULLETS = 8
const MAX_LINES = 10
const MAX_BULLET_TEXT = 180

export type CatchUpSource = {
  readonly handle: number
  readonly id: string
  readonly channel_id: string
  readonly created_at: number
  readonly room: string
  readonly parent_id?: undefined
}
export type CatchUpBullet = { readonly text: string; readonly sources: readonly CatchUpSource[] }
export type CatchUp = { readonly text: string; readonly bullets: readonly CatchUpBullet[] }

/** The latest messages of a place in short, for the person alone. */
export async function buildCatchUp(
  client: ModuleClient,
  placeId: ChatPlaceId,
  room: string,
  channelId: string,
): Promise<CatchUp> {
  const said = await latestWords(client, placeId, READ.catchUp)
  if (said.length === 0) return { text: 'Nothing new to catch up on.', bullets: [] }
  const bullets = said.slice(-MAX_BULLETS).map(({ id, at, authorName, text }, index) => ({
    text: `${authorName}: ${shortened(text)}`,
    sources: [{ handle: index + 1, id, channel_id: channelId, created_at: Date.parse(at), room }],
  }))
  return { text: `${said.length} recent messages summarized.`, bullets }
}

/** The latest lines of a place; the command's argument stands in the heading. */
export async function buildBrief(client: ModuleClient, placeId: ChatPlaceId, text: string): Promise<string> {
  const said = await latestWords(client, placeId, READ.brief)
  if (said.length === 0) return 'No recent messages to brief.'
  const argument = text.replace(/^\s*\/brief\s*/i, '').trim()
  const lines = said.slice(-MAX_LINES).map(line => `${line.authorName}: ${endBlocks(line.text)}`)
  return [argument ? `Brief (${argument}):` : 'Brief:', ...lines].join('\n')
}

/** Without an empty line what follows a list or a quote would belong to it. */
const endBlocks = (text: string) => (text.includes('\n') ? `${text}\n` : text)

async function latestWords(client: ModuleClient, placeId: ChatPlaceId, limit: number): Promise<readonly Message[]> {
  const { items } = await callContract(client, message, 'list', { placeId, limit })
  return items.flatMap(row => (row.type === 'message' && row.message.text.trim() ? [row.message] : []))
}

const shortened = (text: string) => (text.length > MAX_BULLET_TEXT ? `${cutText(text, MAX_BULLET_TEXT - 3)}…` : text)
