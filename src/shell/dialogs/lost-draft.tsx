import { Button, OutlineButton } from '#design/button/button.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { withoutLinks } from '#src/conversation/text/reference-links.ts'
import { QuestionDialog } from '#src/forms/question-dialog.tsx'
import { isLost } from '#src/host/drafts/lost-drafts.ts'
import { dropText, keepText, type TextRecord } from '#src/host/drafts/text-records.ts'
import { useTexts } from '#src/host/drafts/use-text.ts'

/** What somebody was writing in a place that is gone. Only a button ends it: they may be typing still. */
export function LostDraft() {
  const [lost] = useTexts(isLost)
  return lost && <LostText key={lost.id} lost={lost} />
}

function LostText({ lost }: { readonly lost: TextRecord }) {
  const text = withoutLinks(lost.text).shown
  const close = () => dropText(lost.id)
  const copy = async () => {
    try {
      await navigator.clipboard.writeText(text)
    } catch {
      return void defaultToaster.error("Couldn't copy. Select the text, or try again.")
    }
    defaultToaster('Copied')
    close()
  }
  return (
    <QuestionDialog
      title={lost.news ?? ''}
      description="What you were writing there is still here."
      details={
        <Textarea
          autoFocus
          aria-label="Your text"
          rows={5}
          value={text}
          onValueChange={now => keepText({ ...lost, text: now })}
          onFocus={({ currentTarget: field }) => field.setSelectionRange(field.value.length, field.value.length)}
        />
      }
      onClose={() => {}}
    >
      <OutlineButton onClick={close}>Discard</OutlineButton>
      <Button onClick={() => void copy()}>Copy</Button>
    </QuestionDialog>
  )
}
