import type { TokenContent } from './token-input/token-value.ts'

export type TextRange = { readonly start: number; readonly end: number }
/** The range of a caret, which selects nothing. */
export const caretAt = (offset: number): TextRange => ({ start: offset, end: offset })
export type CaretRect = { readonly x: number; readonly y: number; readonly width: number; readonly height: number }

export type EditorEvent =
  | {
      readonly type: 'input'
      /** What was replaced, in the old text. */
      readonly range: TextRange
      readonly inserted: string
      /** The person typed, pasted, dropped or cut. */
      readonly user: boolean
    }
  | { readonly type: 'selection' }
  | { readonly type: 'compositionstart' }
  | { readonly type: 'compositionend' }

/** How a suggestion menu reads and edits a text control, be it a token input or a native field. */
export type EditorAdapter = {
  /** Missing while the editor isn't on the page. */
  readonly element: HTMLElement | undefined
  /** Up to `count` characters before the caret and the offset where they start; nothing without focus. */
  textBefore(count: number): { readonly text: string; readonly offset: number } | undefined
  selection(): TextRange | undefined
  /** The caret's rectangle at an offset, in viewport coordinates. */
  rectAt(offset: number): CaretRect | undefined
  /**
   * Replaces a range as if the person had chosen the content; a token stays pending until the promise settles. Gives
   * false when the page refused it.
   */
  replace(range: TextRange, content: TokenContent, options?: { readonly pending?: PromiseLike<unknown> }): boolean
  subscribe(listener: (event: EditorEvent) => void): () => void
  readonly composing: boolean
  /** The editor takes tokens; others take their labels as text. */
  readonly tokens?: true
  submit(event?: Event): void
}
