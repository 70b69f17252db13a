import { type SubmitEvent, useState } from 'react'
import { LabelledField, MwFieldDescription } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { DialogHeading, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { tell } from '#kit/collections/announcer.ts'
import { SubmitButton } from '#src/forms/submit-button.tsx'
import { textOnly } from '#src/conversation/composer/refuse-files.ts'
import { textIn } from '#src/host/drafts/drafts.ts'
import { takeAll, useText } from '#src/host/drafts/use-text.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import { ForumTagPicker } from './forum-tag-picker.tsx'

type NewPost = { readonly title: string; readonly text: string; readonly tags: readonly string[] }
type DialogProps = {
  /** By which what was typed stays until it is posted. */
  readonly forumId: string
  /** Such as `#ideas`. */
  readonly forum: string
  readonly tags: readonly string[]
  readonly maxTags: number
  readonly maxTitle: number
  readonly maxText: number
  /** Says what went wrong, and throws: the dialog stays then. */
  readonly onSubmit: (post: NewPost) => Promise<unknown>
  readonly onClose: () => void
}

export function NewForumPostDialog(props: DialogProps) {
  const { forumId, forum, tags, maxTags, maxTitle, maxText, onSubmit, onClose } = props
  const title = useText(textIn(forumId, `new-post:${forumId}:title`))
  const text = useText(textIn(forumId, `new-post:${forumId}:text`))
  const [picked, setPicked] = useState<readonly string[]>([])
  const chosen = picked.filter(tag => tags.includes(tag))
  const post = { title: title.text.trim(), text: text.text.trim(), tags: chosen }
  const isBusy = title.isSent
  const send = async () => {
    const taken = takeAll([title, text])
    try {
      const { isHere } = await waitHere(onSubmit(post))
      taken.told()
      tell('Posted')
      if (isHere) onClose()
    } catch {
      taken.refused()
    }
  }
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (!isBusy && post.title && post.text) void send()
  }
  return (
    <OpenDialog onClose={onClose} initialFocus="[name=title]" data-follow-ignore="">
      <MwStack as="form" gap={4} onSubmit={submit}>
        <DialogHeading title="New post">In {forum}. Everyone can reply in the post's own thread.</DialogHeading>
        <LabelledField label="Title">
          <Input name="title" maxLength={maxTitle} readOnly={isBusy} value={title.shown} onValueChange={title.write} />
        </LabelledField>
        <LabelledField label="Message">
          <Textarea
            {...textOnly('a post')}
            name="text"
            rows={5}
            maxLength={maxText}
            readOnly={isBusy}
            value={text.shown}
            onValueChange={text.write}
          />
        </LabelledField>
        {tags.length > 0 && (
          <LabelledField label="Tags">
            <ForumTagPicker label="Tags" tags={tags} value={chosen} onChange={setPicked} max={maxTags} />
            <MwFieldDescription>Up to {maxTags}.</MwFieldDescription>
          </LabelledField>
        )}
        <MwDialogFooter>
          <SubmitButton
            busy={isBusy}
            disabled={!post.title || !post.text}
            data-agent-confirm="Sends this message as you"
          >
            Post
          </SubmitButton>
        </MwDialogFooter>
      </MwStack>
    </OpenDialog>
  )
}
