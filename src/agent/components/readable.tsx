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
    /** Changes the Markdown of all that stands there. Throws when nobody can write now. */
    onWrite: kind<(change: (now: string) => string) => void>('callback'),
  },
  state: (): State => ({ value: null }),
  api(context) {
    const write = (text: unknown, change: (now: string, text: string) => string) => {
      const { onWrite } = context.options()
      if (!onWrite) throw new Error('This text can only be read.')
      if (typeof text !== 'string') throw new Error('A document takes Markdown.')
      onWrite(now => change(now, text))
      context.store.set({ value: text })
    }
    return {
      /** Agents see only the beginning of a text, without its form: what they don't name stays. */
      setValue: (text: unknown, old?: unknown) => write(text, (now, next) => replaceIn(now, old, next)),
      /** Adds the text at the end. */
      insert: (text: unknown) => write(text, (now, next) => `${now}\n\n${next}`),
    }
  },
  slots: define => ({ root: define({}) }),
  agent: { actions: ['setValue', 'insert'] },
  // Others write here too: what it says is read as its text.
  controlled: [],
})

function replaceIn(now: string, old: unknown, next: string): string {
  if (!now) return next
  const around = typeof old === 'string' && old ? now.split(old) : []
  if (around.length === 2) return around.join(next)
  const times = around.length > 0 ? `The old text is there ${around.length - 1} times. ` : ''
  throw new Error(
    `${times}setValue replaces a part of this document. Give its new text, then the old one, just as it stands below and long ` +
      `enough to be there only once, like "args": ["new", "old"]. insert adds text at the end. The document says now:\n\n${now}`,
  )
}

/** A text that agents read under the name that `data-agent-subject` gives. What messages say comes with their menus. */
export const { Root: Readable } = bindParts(readable, { root: 'div' })
