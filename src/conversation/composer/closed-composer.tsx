import * as stylex from '@stylexjs/stylex'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { AutoGrowTextarea } from './auto-grow-textarea.tsx'
import { ComposerForm } from './composer-frame.tsx'

/** Stands where somebody would write who can't now. */
export const ClosedComposer = ({ label, note }: { readonly label: string; readonly note: string }) => (
  <ComposerForm inline data-slot="composer">
    <div {...stylex.props(styles.row)}>
      <AutoGrowTextarea variant="plain" rows={1} aria-label={label} placeholder={note} disabled />
    </div>
  </ComposerForm>
)

const styles = stylex.create({ row: { display: 'flex', padding: spaceTokens.size1 } })
