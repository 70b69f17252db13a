import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { OptionSelect } from '#design/choices/option-select.tsx'
import { Field, MwFieldLabel } from '#design/fields/field.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { type Permission, permissionDeed, permissionLabel } from './permission-labels.ts'

type GivePermissionProps = {
  readonly name: string
  readonly permissions: readonly Permission[]
  /** Calls back once it has been given: it may ask first. */
  readonly onGive: (permission: Permission, onGiven: () => void) => void
}

export function GivePermission({ name, permissions, onGive }: GivePermissionProps) {
  const [picked, setPicked] = useState<Permission | null>(null)
  // Somebody else may have given it meanwhile.
  const chosen = picked && permissions.includes(picked) ? picked : null
  const label = `Permission to give ${name}`
  return (
    <SettingsGroup title="Give a permission" description={`To ${name} alone. It stays if their role changes.`}>
      <Field>
        <MwFieldLabel>{label}</MwFieldLabel>
        <MwRow gap={2} wrap={false}>
          <div {...stylex.props(styles.choice)}>
            <OptionSelect
              label={label}
              placeholder="Choose one"
              options={permissions.map(permission => ({ value: permission, label: permissionLabel(permission) }))}
              value={chosen}
              onChoose={setPicked}
            />
          </div>
          <Button
            size="small"
            disabled={chosen === null}
            data-agent-confirm={chosen ? `Lets ${name} ${permissionDeed(chosen)}` : `Gives ${name} a permission`}
            onClick={() => chosen && onGive(chosen, () => setPicked(null))}
          >
            Give
          </Button>
        </MwRow>
      </Field>
    </SettingsGroup>
  )
}

const styles = stylex.create({ choice: { flexGrow: 1, minWidth: 0 } })
