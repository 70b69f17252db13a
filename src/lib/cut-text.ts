const segmenter = new Intl.Segmenter()

/** The beginning of a text, at most so long. It never ends in a part of an emoji. */
export const cutText = (text: string, length: number): string =>
  text.length <= length ? text : text.slice(0, segmenter.segment(text).containing(length)?.index)

/** The same, with an ellipsis, which counts, where something was cut off. */
export const shortText = (text: string, length: number): string =>
  text.length <= length ? text : `${cutText(text, length - 1).trimEnd()}…`
