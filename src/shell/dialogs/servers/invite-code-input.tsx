import type { ComponentProps } from 'react'
import { InputGroup, MwInputGroupAddon, MwInputGroupInput } from '#design/fields/input-group.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { backendUrl } from '#src/backend/backend.ts'
import { parseInviteCode } from './invite-codes.ts'

type InviteCodeInputProps = Omit<ComponentProps<typeof MwInputGroupInput>, 'value'> & {
  readonly value: string
  /** There is no such invite. */
  readonly invalid?: boolean
  /** The invite is looked up. */
  readonly busy?: boolean
}

/** Takes an invite's link or its code. */
export const InviteCodeInput = ({ value, invalid = false, busy = false, ...rest }: InviteCodeInputProps) => (
  <InputGroup>
    <MwInputGroupInput
      variant="code"
      aria-label="Invite link or code"
      placeholder={new URL(backendUrl('/i/aB3dE5fG7h'), location.href).href}
      autoCapitalize="none"
      spellCheck={false}
      value={value}
      aria-invalid={invalid || (value.trim() !== '' && parseInviteCode(value) === null) || undefined}
      {...rest}
    />
    {busy && (
      <MwInputGroupAddon align="inline-end">
        <Spinner size="small" />
      </MwInputGroupAddon>
    )}
  </InputGroup>
)
