import { useRef, useState } from 'react'
import { useMatch } from '@tanstack/react-router'
import {
  handleFromName,
  resetPassword,
  resetWithEmailCode,
  sendResetCode,
  signIn,
  signInWith,
} from '#src/backend/backend.ts'
import type { Provider } from '#src/backend/session-sign-in.ts'
import { useInvitePreview } from '../joining/invite-preview.ts'
import { failureText, resetFailures, signInFailures } from './account-failures.ts'
import { readLastEmail, saveLastEmail } from './last-email.ts'
import { setPendingInvite } from './pending-invite.ts'
import { isEmailedCode } from './typed-texts.ts'
import { useAccountAction } from './use-account-action.ts'
import { WelcomeForm } from './welcome-form.tsx'

/** Lets somebody in who has an account or makes one. `signIn`: they asked to sign in. */
export function SignInScreen({ signIn: isAsked = false }: { readonly signIn?: boolean }) {
  const { code = '' } = useMatch({ from: '/invite/$code', shouldThrow: false })?.params ?? {}
  const invite = useInvitePreview(code) ?? undefined
  const [email, setEmail] = useState(readLastEmail)
  const [name, setName] = useState('')
  const [password, setPassword] = useState('')
  const [create, setCreate] = useState(() => !isAsked && !readLastEmail())
  const reset = useAdminReset()

  const { progress, setError, run } = useAccountAction()

  /** Signs in by any way that leads to the person's account. */
  const enter = async (address: string, way: () => Promise<void>) => {
    await way()
    saveLastEmail(address)
  }

  const submit = () =>
    void run(signInFailures, () => {
      setPendingInvite(invite && code)
      return enter(email, () => signIn(email.trim(), password, create, create ? name.trim() : undefined))
    })
  const resetAndEnter = (resetCode: string, next: string) =>
    void run(resetFailures, async () => {
      if (isEmailedCode(resetCode)) {
        await enter(email, () => resetWithEmailCode(email.trim(), resetCode.trim(), next))
      } else {
        const address = await reset(resetCode.trim(), next)
        await enter(address, () => signIn(address, next, false))
      }
    })
  const sendCode = async () => {
    let isSent = false
    await run(signInFailures, async () => {
      await sendResetCode(email.trim())
      isSent = true
    })
    return isSent
  }
  const goToProvider = (provider: Provider) => {
    setError('')
    setPendingInvite(invite && code)
    signInWith(provider).catch((failure: unknown) => setError(failureText(failure, signInFailures)))
  }

  return (
    <WelcomeForm
      invite={invite}
      email={email}
      name={name}
      username={handleFromName(name)}
      password={password}
      create={create}
      {...progress}
      onEmailChange={setEmail}
      onNameChange={setName}
      onPasswordChange={setPassword}
      onCreateChange={next => {
        setCreate(next)
        setError('')
      }}
      onSubmit={submit}
      onSendCode={sendCode}
      onReset={resetAndEnter}
      onProvider={goToProvider}
    />
  )
}

/** An admin's code works once. When only the sign-in after it failed, the next try doesn't need it again. */
function useAdminReset() {
  const done = useRef({ code: '', password: '', email: '' })
  return async (code: string, password: string) => {
    const { current } = done
    if (current.code === code && current.password === password) return current.email
    const email = await resetPassword(code, password)
    done.current = { code, password, email }
    return email
  }
}
