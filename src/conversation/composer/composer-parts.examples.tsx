import { MwIcon } from '#design/icons/icon.tsx'
import { AttachmentTile } from './attachment-tile.tsx'
import { AutoGrowTextarea } from './auto-grow-textarea.tsx'
import {
  ComposerAttachments,
  ComposerBar,
  ComposerBox,
  ComposerCount,
  ComposerForm,
  ComposerSending,
  ComposerSendButton,
  ComposerStopButton,
  ComposerToolButton,
} from './composer-frame.tsx'
import { ComposerGif } from './composer-gif.tsx'
import { ComposerOlderNotice, ComposerReplyBar } from './composer-notices.tsx'
import { composerTexts } from './composer-texts.ts'
import { DropOverlay } from './drop-overlay.tsx'

const PHOTO = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 3"><rect width="4" height="3" fill="#7aa"/><circle cx="3" cy="1" r=".5" fill="#fe9"/></svg>',
)}`
const nothing = () => {}
const file = (name: string, type: string, size: number) => ({ name, type, size })

export const examples = {
  'for a project': (
    <ComposerForm>
      <ComposerBox>
        <AutoGrowTextarea
          variant="plain"
          rows={1}
          aria-label={composerTexts.projectComposer}
          placeholder={composerTexts.projectComposer}
        />
        <ComposerStopButton />
        <ComposerSendButton disabled />
      </ComposerBox>
      <ComposerBar>
        <ComposerToolButton aria-label="Attach a file">
          <MwIcon name="attach" />
        </ComposerToolButton>
      </ComposerBar>
    </ComposerForm>
  ),
  'with all that can go with a text': (
    <ComposerForm inline>
      <ComposerReplyBar name="Mara Lindqvist" onCancel={nothing} />
      <ComposerAttachments>
        <ComposerGif src={PHOTO} still={PHOTO} width={400} height={300} title="Beach" onRemove={nothing} />
        <AttachmentTile
          file={file('harbour at dusk.png', 'image/png', 2_400_000)}
          state="uploading"
          preview={PHOTO}
          progress={0.6}
          onRemove={nothing}
        />
        <AttachmentTile file={file('offer.pdf', 'application/pdf', 34_000)} state="done" onRemove={nothing} />
        <AttachmentTile
          file={file('film.mov', 'video/quicktime', 3_000_000)}
          state="error"
          error="Upload failed"
          onRetry={nothing}
          onRemove={nothing}
        />
      </ComposerAttachments>
      <ComposerBar>
        <AutoGrowTextarea variant="plain" rows={1} aria-label="Message" defaultValue="Here they are" />
        <ComposerCount length={3700} max={4000} />
        <ComposerSending />
        <ComposerSendButton ready />
      </ComposerBar>
    </ComposerForm>
  ),
  'reading older messages': <ComposerOlderNotice open onJump={nothing} />,
  'files over the pane': (
    <div style={{ height: 200, position: 'relative' }}>
      <DropOverlay open title="Drop to upload to #general" description="Up to 25 MB per file" />
    </div>
  ),
}
