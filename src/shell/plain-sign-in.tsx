import { useState, type FormEvent } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwHeading } from '#design/layout/heading.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { Text } from '#design/text.tsx'
import { InputRoot } from '#kit/text-entry/text-roots.tsx'
import { signIn } from '#src/backend/backend.ts'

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
      <MwHeading>Sign in</MwHeading>
      <InputRoot type="email" aria-label="Email" placeholder="Email" value={email} onValueChange={setEmail} />
      <InputRoot
        type="password"
        aria-label="Password"
        placeholder="Password"
        value={password}
        onValueChange={setPassword}
      />
      {hasFailed && <Text role="alert">That didn't work. Check the email and the password.</Text>}
      <Button type="submit" size="small">
        Sign in
      </Button>
    </MwStack>
  )
}
