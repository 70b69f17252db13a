import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { OutlineButton } from '#design/button/button.tsx'
import { LinkButton } from '#design/button/link-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { DialogHeading, MwDialogBody, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { MwDialogContent } from '#design/overlays/dialog.tsx'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { colorTokens, cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta } from '#design/type/text.tsx'
import { typography } from '#design/type/typography.ts'
import { DialogRoot, DialogTrigger } from '#kit/overlays/dialog/dialog-parts.tsx'

type SavedRequestDialogProps = {
  readonly text: string
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
}

/** Shows what a bot was asked for when it was made. */
export const SavedRequestDialog = ({ text, open, onOpenChange }: SavedRequestDialogProps) => (
  <DialogRoot open={open} onOpenChange={onOpenChange}>
    <DialogTrigger render={<LinkButton />}>View saved request</DialogTrigger>
    <MwDialogContent>
      <DialogHeading title="Saved request">
        As saved in this creation message. Older messages may contain only an excerpt.
      </DialogHeading>
      <MwDialogBody>
        <pre
          tabIndex={0}
          aria-label="Saved request text"
          {...stylex.props(typography.code, focusStyles.ring, styles.text)}
        >
          {text}
        </pre>
      </MwDialogBody>
      <MwDialogFooter>
        {/* Another text, or the same when it is opened again, hasn't been copied yet. */}
        <CopyButton key={`${open} ${text}`} text={text} />
      </MwDialogFooter>
    </MwDialogContent>
  </DialogRoot>
)

function CopyButton({ text }: { readonly text: string }) {
  const [state, setState] = useState<'idle' | 'copying' | 'copied' | 'failed'>('idle')
  const copy = async () => {
    setState('copying')
    try {
      await navigator.clipboard.writeText(text)
      setState('copied')
    } catch {
      setState('failed')
    }
  }
  return (
    <>
      {state === 'failed' && <Meta role="alert">Couldn't copy. Select the text, or try again.</Meta>}
      <OutlineButton disabled={state === 'copying'} onClick={() => void copy()}>
        <MwIcon name={state === 'copied' ? 'check' : 'copy'} />
        {state === 'copied' ? 'Copied' : 'Copy saved request'}
      </OutlineButton>
    </>
  )
}

const styles = stylex.create({
  text: {
    backgroundColor: colorTokens.backgroundPanel,
    borderRadius: cornerTokens.cornerMedium,
    margin: 0,
    overflowWrap: 'anywhere',
    padding: spaceTokens.size3,
    whiteSpace: 'pre-wrap',
  },
})
