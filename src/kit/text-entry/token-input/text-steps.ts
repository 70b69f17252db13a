import type { TextRange } from '../editor-adapter.ts'
import { TOKEN_CHARACTER } from './token-value.ts'

/** -1 goes towards the start of the text, 1 towards its end. */
export type Step = -1 | 1

const EMOJI = /\p{Extended_Pictographic}|\p{Regional_Indicator}|\u20E3/u
let graphemes: Intl.Segmenter | undefined

/** How far a deletion from the offset reaches. Tokens are single characters in the plain text. */
export function deleteExtent(text: string, offset: number, inputType: string): number {
  const step = deleteStep(inputType)
  const far = inputType.includes('Word')
    ? wordStep(text, offset, step)
    : inputType.includes('Line')
      ? lineStep(text, offset, step)
      : characterStep(text, offset, step)
  return Math.min(text.length, Math.max(0, far))
}

export const deleteStep = (inputType: string): Step => (inputType.includes('Backward') ? -1 : 1)

/** One emoji, however many characters it is made of, else one character. */
function characterStep(text: string, offset: number, step: Step): number {
  const index = step < 0 ? offset - 1 : offset
  graphemes ??= new Intl.Segmenter(undefined, { granularity: 'grapheme' })
  const cluster = graphemes.segment(text).containing(index)
  if (cluster && cluster.segment.length > 1 && EMOJI.test(cluster.segment)) {
    return step < 0 ? cluster.index : cluster.index + cluster.segment.length
  }
  const isPair = (text.codePointAt(step < 0 ? offset - 2 : offset) ?? 0) > 0xffff
  return offset + (isPair ? 2 : 1) * step
}

export function wordStep(text: string, offset: number, step: Step): number {
  const next = (at: number) => text[step < 0 ? at - 1 : at] ?? ''
  if (next(offset) === TOKEN_CHARACTER) return offset + step
  let at = offset
  while (/[^\S\n]/.test(next(at))) at += step
  if (next(at) === TOKEN_CHARACTER) return at
  while (/[^\s\uFFFC]/.test(next(at))) at += step
  return at === offset && next(at) ? at + step : at
}

export function lineStep(text: string, offset: number, step: Step): number {
  if (step < 0) {
    const start = text.slice(0, offset).lastIndexOf('\n') + 1
    return start === offset && offset > 0 ? offset - 1 : start
  }
  const end = text.indexOf('\n', offset)
  if (end === -1) return text.length
  return end === offset ? end + 1 : end
}

/** The lines that the range touches, without the last line break. */
export function lineAround(text: string, { start, end }: TextRange): TextRange {
  const after = text.indexOf('\n', end)
  return { start: text.slice(0, start).lastIndexOf('\n') + 1, end: after === -1 ? text.length : after }
}
