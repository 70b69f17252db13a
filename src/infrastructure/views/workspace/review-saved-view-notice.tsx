import { SmallButton } from '#design/button/button.tsx'
import { Callout, MwCalloutActions, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'

type NoticeProps = { readonly reason: string; readonly readOnly: boolean; readonly onOpenSource: () => void }

/** In place of a saved view that can't be shown as it was meant. */
export const ReviewSavedViewNotice = ({ reason, readOnly, onOpenSource }: NoticeProps) => (
  <Callout variant="warning" role="alert">
    <MwCalloutTitle>Review this saved view</MwCalloutTitle>
    <MwCalloutDescription>
      {`${sentenceOf(reason)}. Your saved layout is kept. Readings and actions are paused. ${
        readOnly
          ? 'You can inspect the source. An editor needs to preview and save this view.'
          : 'Open Source, preview it, then save the view to resume readings.'
      }`}
    </MwCalloutDescription>
    <MwCalloutActions>
      <SmallButton onClick={onOpenSource}>Open Source</SmallButton>
    </MwCalloutActions>
  </Callout>
)

const sentenceOf = (reason: string): string =>
  /rendering contract|component catalog|interface protocol/i.test(reason)
    ? 'This view needs checking after an app update'
    : (reason.split('. ')[0] ?? '').replace(/\.$/, '')
