import { common, createLowlight } from 'lowlight'

// Only a worker may import this: others write the files, and a grammar can take minutes for one long line.

const lowlight = createLowlight(common)

export type WrittenFile = { readonly text: string; readonly language: string }
export type ColoredNode = ReturnType<typeof lowlight.highlight>['children'][number]

/** The text in the colours of its language. Nothing where that isn't known. */
export const highlightFile = ({ text, language }: WrittenFile): readonly ColoredNode[] | undefined =>
  lowlight.registered(language) ? lowlight.highlight(language, text).children : undefined
