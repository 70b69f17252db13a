/** Native controls that carry a value into forms. */
export type FormField = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement

type FormMember = Pick<FormField, 'form' | 'ownerDocument'>
type Entry = { readonly field: FormMember; readonly work: () => void }
type Watch = { readonly entries: Set<Entry>; readonly stop: () => void }

const watches = new Map<Document, Watch>()

/** Runs the function after each reset of the field's form, unless somebody cancelled the reset. */
export function onFormReset(field: FormMember, work: () => void): () => void {
  const { ownerDocument } = field
  const entry = { field, work }
  const watch = watches.get(ownerDocument) ?? watchResets(ownerDocument)
  watches.set(ownerDocument, watch)
  watch.entries.add(entry)
  return () => {
    if (!watch.entries.delete(entry) || watch.entries.size > 0) return
    watches.delete(ownerDocument)
    watch.stop()
  }
}

function watchResets(document: Document): Watch {
  const entries = new Set<Entry>()
  const onReset = (event: Event) => {
    const due = [...entries].filter(({ field }) => field.form === event.target)
    // Whether the reset is cancelled, and what it leaves in the fields, is known once the event is over.
    setTimeout(() => {
      if (event.defaultPrevented) return
      for (const entry of due) if (entries.has(entry)) entry.work()
    })
  }
  document.addEventListener('reset', onReset, true)
  return { entries, stop: () => document.removeEventListener('reset', onReset, true) }
}
