import type { ComponentProps } from 'react'
import { Input } from '#design/fields/input.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { FormHint } from '#src/forms/form-notes.tsx'
import { MAX_EMAIL_LENGTH, MAX_USERNAME_LENGTH } from '#src/lib/account-limits.ts'

type TextFieldProps = Omit<ComponentProps<typeof Input>, 'value' | 'onValueChange'> & {
  readonly value: string
  readonly onValueChange: (value: string) => void
}

/** Nothing that a person has to copy letter by letter. */
const exact = { autoCapitalize: 'none', spellCheck: false } as const

export const EmailField = (props: TextFieldProps) => (
  <Input
    type="email"
    name="email"
    autoComplete="email"
    aria-label="Email"
    placeholder="Email"
    maxLength={MAX_EMAIL_LENGTH}
    {...exact}
    {...props}
  />
)

/** `username` is what the typed name becomes. */
export const UsernameField = ({ username, value, ...rest }: TextFieldProps & { readonly username: string }) => (
  <MwStack>
    <Input
      name="username"
      autoComplete="username"
      aria-label="Username"
      placeholder="Pick a username"
      maxLength={MAX_USERNAME_LENGTH}
      value={value}
      {...exact}
      {...rest}
    />
    {value.trim() && (
      <FormHint>
        {username ? (
          <>
            People see you as <strong>@{username}</strong>
          </>
        ) : (
          'Usernames use the letters a to z, numbers, dots, dashes and underscores.'
        )}
      </FormHint>
    )}
  </MwStack>
)

/** For codes that came by e-mail or from somebody. */
export const CodeField = ({ label, ...rest }: TextFieldProps & { readonly label: string }) => (
  <Input
    variant="code"
    autoComplete="one-time-code"
    aria-label={label}
    placeholder={label}
    maxLength={MAX_CODE_LENGTH}
    {...exact}
    {...rest}
  />
)

const MAX_CODE_LENGTH = 40

export const NEW_PASSWORD_HINT = '8 characters or more. If you forget it, we can email you a code.'
