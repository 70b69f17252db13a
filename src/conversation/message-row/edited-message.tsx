import { type RefObject, useMemo, useRef, useState } from 'react'
import { MwFieldset } from '#design/fields/field.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { COMPOSER_MAX_CHARS } from '#src/backend/chat-commands.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { noteWriting } from '#src/host/drafts/lost-drafts.ts'
import { useKeptText } from '#src/host/drafts/use-kept-text.ts'
import { composerTexts } from '../composer/composer-texts.ts'
import { MessageEditBox } from '../message-parts/message-edit-box.tsx'
import { withoutLinks } from '../text/reference-links.ts'
import type { RowActions } from './row-actions.ts'
import type { RowMessage } from './row-message.ts'

type EditedMessageProps = { readonly m: RowMessage; readonly act: RefObject<RowActions> }

/** A message while its author changes it. It stays open, with the new text, until that is saved. */
export function EditedMessage({ m, act }: EditedMessageProps) {
  const [isSaving, setSaving] = useState(false)
  const isBusy = useRef(false)
  const box = useRef<HTMLFieldSetElement>(null)
  const { shown, withLinks } = useMemo(() => withoutLinks(m.text), [m.text])
  // The length tells whether the message is another one by now.
  const key = `edit:${m.id}:${m.text.length}`
  const { text: begun, write, forget } = useKeptText(key, shown)

  const close = () => {
    forget()
    act.current.setEditing(editing => (editing === m.id ? undefined : editing))
    act.current.composer.current?.focus()
  }
  const save = async (text: string) => {
    isBusy.current = true
    setSaving(true)
    try {
      await act.current.onEdit?.(m.id, text)
      close()
    } catch (error) {
      defaultToaster.error(failureMessage(error, "Couldn't save your edit."))
      requestAnimationFrame(() => box.current?.querySelector('textarea')?.focus())
    } finally {
      isBusy.current = false
      setSaving(false)
    }
  }
  const finish = (typed?: string) => {
    if (isBusy.current) return
    const text = typed && withLinks(typed)
    if (text && text.length > COMPOSER_MAX_CHARS) {
      return void defaultToaster.error(composerTexts.tooLong(COMPOSER_MAX_CHARS))
    }
    const isEmptied = text === '' && !m.files?.length && !m.gif
    if (text && text !== m.text) return void save(text)
    close()
    if (isEmptied) act.current.askDelete(m, false)
  }
  return (
    <MwFieldset ref={box} disabled={isSaving} aria-busy={isSaving}>
      <MessageEditBox
        text={begun}
        maxLength={COMPOSER_MAX_CHARS}
        onType={text => {
          noteWriting(key)
          write(text)
        }}
        onDone={finish}
      />
    </MwFieldset>
  )
}
