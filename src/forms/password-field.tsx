import { useState, type ComponentProps } from 'react'
import { InputGroup, MwInputGroupAddon, MwInputGroupButton, MwInputGroupInput } from '#design/fields/input-group.tsx'
import { MwIcon } from '#design/icons/icon.tsx'

type PasswordFieldProps = ComponentProps<typeof MwInputGroupInput> & {
  readonly value: string
  readonly onValueChange: (value: string) => void
  readonly label?: string
}

export function PasswordField({ label = 'Password', ...rest }: PasswordFieldProps) {
  const [isShown, setShown] = useState(false)
  const action = isShown ? 'Hide password' : 'Show password'
  return (
    <InputGroup>
      <MwInputGroupInput
        name="password"
        aria-label={label}
        placeholder={label}
        maxLength={128}
        {...rest}
        type={isShown ? 'text' : 'password'}
      />
      <MwInputGroupAddon align="inline-end">
        <MwInputGroupButton
          size="icon-extra-small"
          aria-label={action}
          title={action}
          aria-pressed={isShown}
          onClick={() => setShown(!isShown)}
        >
          <MwIcon name={isShown ? 'eyeOff' : 'eye'} />
        </MwInputGroupButton>
      </MwInputGroupAddon>
    </InputGroup>
  )
}
