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
      setValue: (text: unknown) => write(text, false),
      /** Adds the text at the end. */
      insert: (text: unknown) => write(text, true),
    }
  },
  slots: define => ({ root: define({}) }),
  agent: { actions: ['setValue', 'insert'] },
  // Others write here too: what it says is read as its text.
  controlled: [],
})

/** A text that agents read under the name that `data-agent-subject` gives. What messages say comes with their menus. */
export const { Root: Readable } = bindParts(readable, { root: 'div' })
