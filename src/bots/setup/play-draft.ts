import { type DraftField, type DraftValues, fieldsToFill, typingFrames } from './draft-values.ts'
import type { Point } from './pointer-place.ts'

/** A moment of a draft that fills itself in. */
export type DraftScene = {
  readonly values: DraftValues
  readonly filling?: DraftField | undefined
  /** The face is no longer going to change. */
  readonly settled: boolean
  readonly phase: 'typing' | 'clicking' | 'done'
  readonly hovered: boolean
  readonly pointer: PointerState
}
type PointerState = Point & { readonly visible: boolean; readonly down: boolean; readonly pulseKey: number }

export const restingPointer: PointerState = { x: 0, y: 0, visible: false, down: false, pulseKey: 0 }

type DraftPlay = {
  readonly start: DraftValues
  readonly target: DraftValues
  readonly isChange: boolean
  readonly show: (change: (scene: DraftScene) => DraftScene) => void
  readonly overField: (field: DraftField, progress: number) => Point
  readonly overButton: () => Point
  /** Never ends once the draft is gone or complete. */
  readonly wait: (ms: number) => Promise<void>
}

const FRAME_MS: Readonly<Record<DraftField, number>> = { Name: 42, Job: 26, Tone: 32, Face: 32 }

/** Fills a draft in under a moving pointer, and presses its button. */
export async function playDraft({ start, target, isChange, show, overField, overButton, wait }: DraftPlay) {
  const change = (fields: Partial<DraftScene>) => show(scene => ({ ...scene, ...fields }))
  const point = (fields: Partial<PointerState>) =>
    show(scene => ({ ...scene, pointer: { ...scene.pointer, ...fields } }))
  const press = () =>
    show(scene => ({ ...scene, pointer: { ...scene.pointer, down: true, pulseKey: scene.pointer.pulseKey + 1 } }))
  const write = (field: DraftField, text: string) =>
    show(scene => ({ ...scene, values: { ...scene.values, [field]: text } }))
  const fields = fieldsToFill(start, target, isChange)

  change({ values: start, filling: undefined, settled: isChange, phase: 'typing', hovered: false })
  await wait(160)
  const first = fields[0] ? overField(fields[0], 0) : overButton()
  point({ x: first.x + 28, y: first.y + 24, visible: true, down: false })
  await wait(40)

  for (const field of fields) {
    point(overField(field, 0))
    change({ filling: field })
    await wait(210)
    press()
    await wait(65)
    point({ down: false })
    if (isChange && start[field] !== '') {
      write(field, '')
      await wait(55)
    }
    const frames = typingFrames(field, target[field])
    for (const [index, text] of frames.entries()) {
      write(field, text)
      point(overField(field, (index + 1) / frames.length))
      await wait(FRAME_MS[field])
    }
    if (field === 'Face') change({ settled: true })
    await wait(field === 'Face' ? 220 : 100)
  }

  change({ filling: undefined, settled: true, phase: 'clicking' })
  point(overButton())
  await wait(240)
  change({ hovered: true })
  await wait(100)
  press()
  await wait(140)
  point({ down: false })
  change({ phase: 'done', hovered: false })
  await wait(160)
  point({ visible: false })
}
