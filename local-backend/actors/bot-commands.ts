import { bot as contract } from '#modules/bot/contract.ts'
import { cannotMake } from '#modules/bot/refusals.ts'
import type { Message } from '#modules/message/data.ts'
import { parseBotCommand, splitBotName } from '#src/lib/parse-bot-command.ts'
import { freeBotName, makeBot } from '../modules/bot-making.ts'
import { botsIn } from '../places/bots.ts'
import type { Change } from '../server/change.ts'
import { Refusal } from '../server/endpoint.ts'
import { shortLine } from '../server/fields.ts'

const REMIX = /^remix\s+(\S+)\s+([^]+)$/i

type Wanted = { readonly name: string; readonly job: string; readonly from?: string }

/** Makes the bot that a posted line such as `/bot Scout: look for news` asks for. The line about it is all that is said. */
export function obeyCommand(
  change: Change & { readonly userId: string },
  placeId: string,
  text: string,
): Message | undefined {
  const { job: request, model } = parseBotCommand(text) ?? {}
  if (!request) return undefined
  const { from, ...wanted } = readRequest(change, placeId, request)
  const refuse = (code: keyof typeof cannotMake) => new Refusal(cannotMake[code].status, code, cannotMake[code].message)
  const profile = { name: wanted.name, job: shortLine(wanted.job, 4000), ...(model && { model }) }
  const { bot, line } = makeBot({ ...change, refuse }, profile, placeId, { from })
  if (!line) throw refuse('NAME_TAKEN')
  change.publish(contract, 'created', bot)
  return line
}

function readRequest({ store }: Change, placeId: string, request: string): Wanted {
  const [, remixed = '', ownJob = ''] = REMIX.exec(request) ?? []
  const from = botsIn(store, placeId).find(({ name }) => name.toLowerCase() === remixed.toLowerCase())?.name
  if (from) return { name: freeBotName(store, placeId, from), job: ownJob, from }
  return { name: freeBotName(store, placeId, 'Helper'), ...splitBotName(request) }
}
