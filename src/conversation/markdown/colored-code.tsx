import { useEffect, useState } from 'react'
import type { Stop } from '#src/lib/listeners.ts'
import type { CodeLanguage } from './code-languages.ts'

export type WrittenCode = { readonly code: string; readonly language: CodeLanguage }
export type CodePiece = { readonly text: string; readonly className?: string }

type Colors = { readonly code: string; readonly pieces: readonly CodePiece[] }
type Order = WrittenCode & { readonly tell: (colors: Colors) => void }

/** Others write the code, and a grammar can take hours for a few lines. What isn't read by then stays plain. */
const MAX_WAIT_MS = 4000
const MAX_KEPT = 200

const orders = new Set<Order>()
/** Newest last, so that a message that is drawn again has its colours at once. */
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
      {colors.pieces.map(({ text, className }, index) =>
        className ? (
          <span key={index} className={className}>
            {text}
          </span>
        ) : (
          text
        ),
      )}
      {code.slice(colors.code.length)}
    </>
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
    const colors = kept.get(key) ?? { code: wanted.code, pieces: await readBesideThePage(wanted) }
    kept.delete(key)
    kept.set(key, colors)
    const [oldest] = kept.size > MAX_KEPT ? kept.keys() : []
    if (oldest !== undefined) kept.delete(oldest)
    wanted.tell(colors)
  }
  isWorking = false
}

async function readBesideThePage({ code, language }: WrittenCode): Promise<readonly CodePiece[]> {
  const reader = (worker ??= new Worker(new URL('./code-worker.ts', import.meta.url), { type: 'module' }))
  const late = AbortSignal.timeout(MAX_WAIT_MS)
  try {
    return await new Promise((resolve, reject) => {
      reader.onmessage = ({ data }: MessageEvent<readonly CodePiece[]>) => resolve(data)
      reader.onerror = reject
      late.addEventListener('abort', reject)
      reader.postMessage({ code, language } satisfies WrittenCode)
    })
  } catch {
    reader.terminate()
    worker = undefined
    return [{ text: code }]
  }
}
