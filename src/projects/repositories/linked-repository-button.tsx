import * as stylex from '@stylexjs/stylex'
import { QuietButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { shortRepositoryName } from '../rows/work-rows.ts'

type LinkedRepositoryButtonProps = { readonly linked?: string; readonly onSettings: () => void }

/** Names the repository of a project in the header of its chat. */
export const LinkedRepositoryButton = ({ linked, onSettings }: LinkedRepositoryButtonProps) =>
  linked !== undefined && (
    <QuietButton
      title={`${linked} · Open in Context`}
      aria-label={`Open repository in Context: ${linked}`}
      onClick={onSettings}
    >
      <MwIcon name="repository" size="small" />
      <span {...stylex.props(styles.name)}>{shortRepositoryName(linked)}</span>
    </QuietButton>
  )

const styles = stylex.create({
  name: { display: { default: null, '@container panel-header (max-width: 28rem)': 'none' } },
})
