import type { ElementContent } from 'hast'
import { type ReactNode, useEffect, useState } from 'react'
import type { Stop } from '#src/lib/listeners.ts'
import type { CodeLanguage } from './code-languages.ts'
import { keepBlock } from './kept-blocks.ts'

export type WrittenCode = { readonly code: string; readonly language: CodeLanguage }

type Colors = { readonly code: string; readonly nodes: readonly ElementContent[] }
type Order = WrittenCode & { readonly tell: (colors: Colors) => void }

/** Others write the code, and a grammar can take hours for a few lines. What isn't read by then stays plain. */
const MAX_WAIT_MS = 4000

const orders = new Set<Order>()
/** A message that is drawn again has its colours at once. */
const kept = new Map<string, Colors>()
let worker: Worker | undefined
let isWorking = false

/** Code in the colours of its language. While more is written, what stood there keeps its colours. */
export function ColoredCode({ code, language }: WrittenCode) {
  const [last, setLast] = useState<Colors>()
  const colors = kept.get(keyOf({ code, language })) ?? last
  const isDone = colors?.code === code
  useEffect(() => (isDone ? undefined : order({ code, language, tell: setLast })), [code, language, isDone])
  if (!colors || !code.startsWith(colors.code)) return code
  return (
    <>
      {colors.nodes.map(drawNode)}
      {code.slice(colors.code.length)}
    </>
  )
}

function drawNode(node: ElementContent, index = 0): ReactNode {
  if (node.type !== 'element') return node.type === 'text' && node.value
  return (
    <span key={index} className={String(node.properties.className)}>
      {node.children.map(drawNode)}
    </span>
  )
}

const keyOf = ({ code, language }: WrittenCode) => `${language}\0${code}`

function order(wanted: Order): Stop {
  orders.add(wanted)
  if (!isWorking) void workOff()
  return () => void orders.delete(wanted)
}

async function workOff() {
  isWorking = true
  for (const wanted of orders) {
    orders.delete(wanted)
    const key = keyOf(wanted)
    const colors = kept.get(key) ?? { code: wanted.code, nodes: await readBesideThePage(wanted) }
    wanted.tell(keepBlock(kept, key, colors))
  }
  isWorking = false
}

async function readBesideThePage({ code, language }: WrittenCode): Promise<readonly ElementContent[]> {
  const reader = (worker ??= new Worker(new URL('./code-worker.ts', import.meta.url), { type: 'module' }))
  try {
    return await new Promise((resolve, reject) => {
      reader.onmessage = ({ data }: MessageEvent<readonly ElementContent[] | 'begins'>) =>
        data === 'begins' ? AbortSignal.timeout(MAX_WAIT_MS).addEventListener('abort', reject) : resolve(data)
      reader.onerror = reject
      reader.postMessage({ code, language } satisfies WrittenCode)
    })
  } catch {
    reader.terminate()
    worker = undefined
    return [{ type: 'text', value: code }]
  }
}
