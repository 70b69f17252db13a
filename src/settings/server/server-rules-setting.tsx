import * as stylex from '@stylexjs/stylex'
import { AutosaveField, AutosaveFieldError, AutosaveFieldTextarea } from '#src/forms/autosave-field.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { textIn } from '#src/host/drafts/drafts.ts'

const MAX_RULES_CHARS = 2000

type ServerRulesSettingProps = {
  readonly serverId: string
  /** As they are stored. */
  readonly rules: string
  /** Gives false when they couldn't be saved. */
  readonly onSave: (rules: string) => Promise<boolean>
}

export const ServerRulesSetting = ({ serverId, rules, onSave }: ServerRulesSettingProps) => (
  <SettingsGroup
    title="Rules"
    description="People joining a public server read these and accept them first. Leave it empty for no rules."
  >
    <AutosaveField
      key={serverId}
      place={textIn(serverId, `server-rules:${serverId}`)}
      data-setting="server-rules"
      value={rules}
      tidy={typed => (typed.trim() === rules.trim() ? rules : typed)}
      onSave={async typed => {
        if (!(await onSave(typed))) throw new Error('These rules weren’t saved.')
      }}
    >
      <AutosaveFieldTextarea aria-label="Rules" rows={5} className={textarea} maxLength={MAX_RULES_CHARS} />
      <AutosaveFieldError />
    </AutosaveField>
  </SettingsGroup>
)

// A field that grows with its text doesn't heed its rows.
const styles = stylex.create({ textarea: { minHeight: 'calc(5lh + 1rem)' } })
const { className: textarea } = stylex.props(styles.textarea)
