import type { DraftField } from './draft-values.ts'

type Box = { readonly left: number; readonly top: number; readonly width: number; readonly height: number }
export type Point = { readonly x: number; readonly y: number }

/** The badge beside the pointer needs this much room at the card's end. */
const FIELD_ROOM = 110
const BUTTON_ROOM = 96
const EDGE = 12

const within = (value: number, least: number, most: number) => Math.max(least, Math.min(most, value))

/** Where the pointer is over a field, as far as that is filled. Boxes are those of the window. */
export function pointOverField(
  card: Box | undefined,
  field: Box | undefined,
  name: DraftField,
  progress: number,
): Point {
  if (!card || !field || field.width === 0) return { x: 120, y: 120 }
  const width = Math.max(24, field.width - FIELD_ROOM)
  const offset = Math.min(width, 24 + progress * Math.min(96, width - 24))
  const depth = name === 'Job' ? Math.min(field.height - EDGE, 34) : 0.72 * field.height
  return {
    x: within(field.left - card.left + offset, EDGE, card.width - FIELD_ROOM),
    y: Math.max(EDGE, field.top - card.top + depth),
  }
}

export function pointOverButton(card: Box | undefined, button: Box | undefined): Point {
  if (!card || !button || button.width === 0) return { x: 280, y: 360 }
  return {
    x: within(button.left - card.left + button.width / 2, EDGE, card.width - BUTTON_ROOM),
    y: Math.max(EDGE, button.top - card.top + 0.55 * button.height),
  }
}
