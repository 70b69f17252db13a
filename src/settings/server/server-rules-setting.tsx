import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { Textarea } from '#design/fields/textarea.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'

const MAX_RULES_CHARS = 2000

type ServerRulesSettingProps = {
  /** As they are stored. */
  readonly rules: string
  /** Gives false when they couldn't be saved. */
  readonly onSave: (rules: string) => Promise<boolean>
}

/** Follows what others write until the person writes something themselves, and saves only that. */
export function ServerRulesSetting({ rules, onSave }: ServerRulesSettingProps) {
  const [{ seen, text, isEdited }, setDraft] = useState({ seen: rules, text: rules, isEdited: false })
  if (seen !== rules) setDraft({ seen: rules, text: isEdited ? text : rules, isEdited })
  const save = async (typed: string) => {
    const isSaved = typed.trim() === rules || (await onSave(typed))
    if (isSaved) setDraft(draft => (draft.text === typed ? { ...draft, isEdited: false } : draft))
  }
  return (
    <SettingsGroup
      title="Rules"
      description="People joining a public server read these and accept them first. Leave it empty for no rules."
    >
      <Textarea
        data-setting="server-rules"
        data-follow-ignore=""
        aria-label="Rules"
        rows={5}
        className={rows}
        maxLength={MAX_RULES_CHARS}
        value={text}
        onValueChange={(typed, { source }) => {
          setDraft({ seen, text: typed, isEdited: true })
          // An agent is never in the field, so that it can't leave it either.
          if (source === 'agent') void save(typed)
        }}
        onBlur={() => isEdited && void save(text)}
      />
    </SettingsGroup>
  )
}

// A field that grows with its text doesn't heed its rows.
const styles = stylex.create({ rows: { minHeight: 'calc(5lh + 1rem)' } })
const { className: rows } = stylex.props(styles.rows)
