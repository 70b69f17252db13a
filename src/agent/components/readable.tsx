import { kind } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { bindParts } from '#kit/core/react/bind-parts.ts'

type State = {
  /** What an agent wrote last, by which its step sees that it took. */
  value: string | null
}

const readable = defineComponent({
  name: 'document',
  options: {
    /** Gives all that stands there, as Markdown. */
    onRead: kind<() => string>('callback'),
    /** Writes Markdown in the place of all that stands there, or below it. Throws when nobody can write now. */
    onWrite: kind<(markdown: string, isBelow: boolean) => void>('callback'),
  },
  state: (): State => ({ value: null }),
  api(context) {
    const write = (text: unknown, isBelow: boolean) => {
      const { onWrite } = context.options()
      if (!onWrite) throw new Error('This text can only be read.')
      if (typeof text !== 'string') throw new Error('A document takes Markdown.')
      onWrite(text, isBelow)
      context.store.set({ value: text })
    }
    return {
      /** Agents see only the beginning, without its form: what they don't know would be lost. */
      setValue: (text: unknown, mark?: unknown) => {
        const now = context.options().onRead?.() ?? ''
        if (now && String(mark) !== markOf(now)) throw new Error(wouldReplace(now))
        write(text, false)
      },
      /** Adds the text at the end. */
      insert: (text: unknown) => write(text, true),
    }
  },
  slots: define => ({ root: define({}) }),
  agent: { actions: ['setValue', 'insert'] },
  // Others write here too: what it says is read as its text.
  controlled: [],
})

/** Names what a text says. */
const markOf = (text: string) =>
  String(new TextEncoder().encode(text).reduce((mark, byte) => (Math.imul(mark, 31) + byte) >>> 0, 0))

// The mark comes last: an answer that is too long gets cut, and then nobody knows the whole text.
const wouldReplace = (text: string) =>
  `setValue replaces the whole document, which says now:\n\n${text}\n\nTo change it, send setValue again with its whole new text ` +
  `and this mark: "args": ["…", "${markOf(text)}"]. insert adds text at the end.`

/** A text that agents read under the name that `data-agent-subject` gives. What messages say comes with their menus. */
export const { Root: Readable } = bindParts(readable, { root: 'div' })
