import { matchRanges, type MatchMode, type Segment, splitMatches } from '#kit/behaviours/match-text.ts'
import { subscribePart } from '#kit/core/parts/bind-part.ts'
import type { SlotSpec } from '#kit/core/declaring/declaration.ts'
import { type AttrView, onPartProps } from '#kit/core/parts/part.ts'
import { sameValue } from '#kit/core/state/store.ts'

type MatchApi = {
  readonly internal: {
    readonly matchQuery: () => string
    /** Nothing while the component filters by other means than text. */
    readonly matchMode: () => MatchMode | undefined
  }
}
const props = {
  text: 'string',
  /** The part draws the text itself. */
  write: 'boolean',
  id: { kind: 'id', from: 'item.value', required: true },
} as const
type ItemText = { readonly segments: readonly Segment[]; readonly matched: boolean }
type TextView = Pick<AttrView<{ readonly text?: string }, MatchApi>, 'api' | 'key' | 'props'>

/** The text of an item, with what the query matches in it. */
export const itemTextSlot = {
  props,
  state: (_, view) => readItemText(view),
  attrs: (_, view) => ({ 'data-matched': readItemText(view).matched ? '' : null }),
  bind: (element, part) => {
    if (!part.props.write) return undefined
    let drawn: ItemText | undefined
    const draw = () => {
      const next = readItemText(part)
      if (next === drawn) return
      drawn = next
      element.replaceChildren(...next.segments.map(drawSegment))
    }
    draw()
    const stops = [subscribePart(part, draw), onPartProps(part, draw)]
    return () => {
      stops.forEach(stop => stop())
      element.textContent = part.props.text ?? ''
    }
  },
} satisfies SlotSpec<object, MatchApi, typeof props>

function drawSegment({ text, match }: Segment): Node | string {
  if (!match) return text
  const mark = document.createElement('mark')
  mark.textContent = text
  return mark
}

type Known = { readonly from: readonly unknown[]; readonly result: ItemText }
/** By component and item: the same result as long as the text looks the same, so that the part doesn't render again. */
const known = new WeakMap<MatchApi, Map<string, Known>>()

function readItemText({ api, key, props: { text = '' } }: TextView): ItemText {
  const mode = api.internal.matchMode()
  const from = [text, mode && api.internal.matchQuery(), mode]
  const texts = known.get(api) ?? new Map<string, Known>()
  known.set(api, texts)
  const last = texts.get(key)
  if (last && sameValue(last.from, from)) return last.result
  const ranges = mode ? matchRanges(text, api.internal.matchQuery(), mode) : []
  const isAsPlain = ranges.length === 0 && last?.from[0] === text && !last.result.matched
  const result = isAsPlain ? last.result : { segments: splitMatches(text, ranges), matched: ranges.length > 0 }
  texts.set(key, { from, result })
  return result
}
