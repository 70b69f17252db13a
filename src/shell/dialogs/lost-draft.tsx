import { Button } from '#design/button/button.tsx'
import { Textarea } from '#design/fields/textarea.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { withoutLinks } from '#src/conversation/text/reference-links.ts'
import { QuestionDialog } from '#src/forms/question-dialog.tsx'
import { endLostDraft, type LostDraft as Lost, lostDrafts } from '#src/host/drafts/lost-drafts.ts'
import { useText } from '#src/host/drafts/use-text.ts'
import { useStore } from '#src/lib/use-store.ts'

/** What somebody was writing in a place that is gone. Only a button ends it: they may be typing still. */
export function LostDraft() {
  const [lost] = useStore(lostDrafts)
  return lost && <KeptText key={lost.key} lost={lost} />
}

function KeptText({ lost }: { readonly lost: Lost }) {
  const { text: written, write } = useText(lost.key)
  const text = withoutLinks(written).shown
  const close = () => endLostDraft(lost)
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
      title={lost.news}
      description="What you were writing there is still here."
      details={
        <Textarea
          autoFocus
          aria-label="Your text"
          rows={5}
          value={text}
          onValueChange={write}
          onFocus={({ currentTarget: field }) => field.setSelectionRange(field.value.length, field.value.length)}
        />
      }
      onClose={() => {}}
    >
      <Button variant="outline" onClick={close}>
        Discard
      </Button>
      <Button onClick={() => void copy()}>Copy</Button>
    </QuestionDialog>
  )
}
