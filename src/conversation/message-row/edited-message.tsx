import { type RefObject, useRef } from 'react'
import { MwFieldset } from '#design/fields/field.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { COMPOSER_MAX_CHARS } from '#src/backend/chat-commands.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { OvertakenNotice } from '#src/forms/overtaken-notice.tsx'
import { useEdit } from '#src/forms/use-edit.ts'
import { writesTo } from '#src/host/arrival.ts'
import { editPlace } from '#src/host/drafts/drafts.ts'
import { lastStep } from '#src/lib/steps.ts'
import { useDepsEffect } from '#src/lib/use-effects.ts'
import { composerTexts } from '../composer/composer-texts.ts'
import { MessageEditBox } from '../message-parts/message-edit-box.tsx'
import { withoutLinks } from '../text/reference-links.ts'
import type { RowActions } from './row-actions.ts'
import type { RowMessage } from './row-message.ts'

type EditedMessageProps = { readonly m: RowMessage; readonly act: RefObject<RowActions> }

/** A message while its author changes it. It stays open, with the new text, until that is saved. */
export function EditedMessage({ m, act }: EditedMessageProps) {
  const { channelId } = act.current
  const place = channelId === undefined ? undefined : editPlace(channelId, m.id)
  const asked = useRef<Event>(undefined)
  const edit = useEdit({
    value: withoutLinks(m.text).shown,
    place,
    async onSave(typed) {
      asked.current = lastStep()
      toComposer() // the next message needn't wait for the answer
      try {
        await act.current.onEdit?.(m.id, withoutLinks(m.text).withLinks(typed))
        // The new text may be there before the answer, and somebody may be changing it again by then.
        if (lastStep() === asked.current || !fields.current?.contains(document.activeElement)) close()
      } catch (error) {
        defaultToaster.error(failureMessage(error, "Couldn't save your edit."))
        throw error
      }
    },
  })
  const fields = useRef<HTMLFieldSetElement>(null)
  // Only now the text can take the focus again. Whoever has gone on meanwhile keeps theirs.
  useDepsEffect([edit.status], () => {
    if (edit.status === 'error' && lastStep() === asked.current) fields.current?.querySelector('textarea')?.focus()
  })
  const toComposer = () => act.current.composer.current?.focus()
  const close = () => act.current.setEditing(id => (id === m.id ? undefined : id))
  const finish = (typed?: string) => {
    if (edit.status === 'saving') return
    const isEmptied = typed === '' && !m.files?.length && !m.gif
    if (!typed || typed === edit.base) {
      edit.revert()
      toComposer()
      close()
      if (isEmptied) act.current.askDelete(m, false)
    } else if (withoutLinks(m.text).withLinks(typed).length > COMPOSER_MAX_CHARS) {
      defaultToaster.error(composerTexts.tooLong(COMPOSER_MAX_CHARS))
    } else {
      edit.edit(typed) // what it doesn't keep, such as a last space, would stay behind as a draft
      edit.saveDraft(typed)
    }
  }
  return (
    <MwFieldset
      ref={fields}
      {...writesTo(place)}
      disabled={edit.status === 'saving'}
      aria-busy={edit.status === 'saving'}
    >
      <MessageEditBox
        text={edit.draft}
        maxLength={COMPOSER_MAX_CHARS}
        onType={text => edit.edit(text)}
        onDone={finish}
      />
      {edit.status === 'overtaken' && (
        <OvertakenNotice theirs={edit.base} onKeepMine={edit.saveOver} onTakeTheirs={() => finish()} />
      )}
    </MwFieldset>
  )
}
