import * as stylex from '@stylexjs/stylex'
import { Button, OutlineButton } from '#design/button/button.tsx'
import { DialogHeading, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { RulesBox } from './rules-box.tsx'

type ServerRulesDialogProps = {
  readonly serverName: string
  readonly rules: string
  readonly onAccept: () => void
  readonly onClose: () => void
}

/** Asks a newcomer to accept a server's rules. */
export const ServerRulesDialog = ({ serverName, rules, onAccept, onClose }: ServerRulesDialogProps) => (
  <OpenDialog onClose={onClose} initialFocus="[data-accept]">
    <DialogHeading title={`${serverName}'s rules`}>Accept them to join.</DialogHeading>
    <RulesBox {...stylex.props(styles.scrolling)}>{rules}</RulesBox>
    <MwDialogFooter>
      <OutlineButton onClick={onClose}>Cancel</OutlineButton>
      <Button data-accept="" data-agent-confirm={`Accepts ${serverName}'s rules and joins`} onClick={onAccept}>
        Accept and join
      </Button>
    </MwDialogFooter>
  </OpenDialog>
)

const styles = stylex.create({ scrolling: { overflowY: 'auto' } })
