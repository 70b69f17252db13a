import type { ReplyPart, ReplyPartOf } from '#modules/message/bot-reply.ts'

/** What a reply draws as one piece. Its key stays the same while the reply grows. */
export type ReplyBlock = { readonly key: string } & (
  | { readonly type: 'steps'; readonly steps: readonly ToolStep[] }
  | { readonly type: 'threads'; readonly threads: readonly ThreadStart[] }
  | { readonly type: 'part'; readonly part: ShownPart }
)

/** A step, and where it stands in the reply. */
type ToolStep = { readonly part: ReplyPartOf<'step'>; readonly index: number }

export type ThreadStart = {
  /** The first line of what it is about. */
  readonly about: string
  readonly status: ReplyPartOf<'step'>['status']
}

export type ShownPart = Exclude<ReplyPart, { type: 'step' | 'screen' }>

const THREAD_TOOLS = new Set(['team_start', 'thread.start'])
const SHOWN = new Set<string>(['text', 'ask', 'preview', 'plan', 'approval', 'profile', 'open', 'ui'])

/** Joins neighbouring steps, and neighbouring threads that were started. Threads stand before everything else. */
export function replyBlocks(parts: readonly ReplyPart[]): readonly ReplyBlock[] {
  const blocks: ReplyBlock[] = []
  parts.forEach((part, index) => {
    const last = blocks.at(-1)
    if (part.type !== 'step') {
      if (isShown(part)) blocks.push({ key: `part:${index}`, type: 'part', part })
    } else if (THREAD_TOOLS.has(part.tool) && part.arg) {
      const thread = { about: part.arg.split('\n', 1)[0] ?? '', status: part.status }
      if (last?.type === 'threads') blocks.splice(-1, 1, { ...last, threads: [...last.threads, thread] })
      else blocks.push({ key: `started:${index}`, type: 'threads', threads: [thread] })
    } else {
      const step = { part, index }
      if (last?.type === 'steps') blocks.splice(-1, 1, { ...last, steps: [...last.steps, step] })
      else blocks.push({ key: `part:${index}`, type: 'steps', steps: [step] })
    }
  })
  const isThreads = ({ type }: ReplyBlock) => type === 'threads'
  return [...blocks.filter(isThreads), ...blocks.filter(block => !isThreads(block))]
}

/** Newer backends may send parts that we don't know. */
const isShown = (part: ReplyPart): part is ShownPart => SHOWN.has(part.type)
