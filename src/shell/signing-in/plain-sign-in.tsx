import * as stylex from '@stylexjs/stylex'
import { useState, type FormEvent } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'
import { InputRoot } from '#kit/text-entry/text-roots.tsx'
import { signIn } from '#src/backend/backend.ts'
import { plainField } from '../frame/plain-field.ts'

/** Lets a guest go on as somebody who has an account. */
export function PlainSignIn() {
  const [email, setEmail] = useState('')
  const [password, setPassword] = useState('')
  const [hasFailed, setFailed] = useState(false)

  function submit(event: FormEvent) {
    event.preventDefault()
    signIn(email, password, false).catch(() => setFailed(true))
  }
  return (
    <MwStack as="form" onSubmit={submit} data-agent-hidden="">
      <Text as="h2" variant="metadata" muted>
        Sign in
      </Text>
      <InputRoot
        type="email"
        autoComplete="username"
        aria-label="Email"
        placeholder="Email"
        value={email}
        onValueChange={setEmail}
        {...stylex.props(plainField)}
      />
      <InputRoot
        type="password"
        autoComplete="current-password"
        aria-label="Password"
        placeholder="Password"
        value={password}
        onValueChange={setPassword}
        {...stylex.props(plainField)}
      />
      {hasFailed && (
        <Text role="alert" variant="metadata">
          That didn't work. Check the email, the password and your connection.
        </Text>
      )}
      <Button type="submit" size="small">
        Sign in
      </Button>
    </MwStack>
  )
}
