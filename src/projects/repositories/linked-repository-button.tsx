import * as stylex from '@stylexjs/stylex'
import { Button } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { shortRepositoryName } from '../rows/work-rows.ts'

type LinkedRepositoryButtonProps = { readonly linked?: string; readonly onSettings: () => void }

/** Names the repository of a project in the header of its chat. */
export const LinkedRepositoryButton = ({ linked, onSettings }: LinkedRepositoryButtonProps) =>
  linked !== undefined && (
    <Button
      variant="ghost"
      size="small"
      title={`${linked} · Open in Context`}
      aria-label={`Open repository in Context: ${linked}`}
      onClick={onSettings}
    >
      <MwIcon name="repository" size="small" />
      <span {...stylex.props(styles.name)}>{shortRepositoryName(linked)}</span>
    </Button>
  )

const styles = stylex.create({
  name: { display: { default: null, '@container panel-header (max-width: 28rem)': 'none' } },
})
