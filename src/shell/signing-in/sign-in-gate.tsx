import { Suspense, useState } from 'react'
import { LoadingScreen } from '#design/states/loading-screen.tsx'
import { startGuest } from '#src/backend/backend.ts'
import { useMountEffect } from '#src/lib/use-effects.ts'
import { lateScreen } from '#design/states/late-screen.tsx'
import { readLastEmail } from './last-email.ts'

// Most people become guests or are signed in already, and never see it.
const SignInScreen = lateScreen(async () => (await import('./sign-in-screen.tsx')).SignInScreen)

let isSignInAsked = false

/** The next gate shows the form instead of making a guest. */
export const askSignInNext = (): void => void (isSignInAsked = true)

function takeSignInRequest() {
  const isAsked = isSignInAsked
  isSignInAsked = false
  return isAsked
}

/** Lets in who isn't signed in: as a guest, or by the form if they were here before or asked for it. */
export function SignInGate() {
  const [form, setForm] = useState(() => (isSignInAsked || readLastEmail() ? { signIn: isSignInAsked } : undefined))
  useMountEffect(() => void takeSignInRequest())
  if (!form)
    return <GuestStart onFail={() => setForm({ signIn: false })} onAskSignIn={() => setForm({ signIn: true })} />
  return (
    <Suspense fallback={<LoadingScreen />}>
      <SignInScreen {...form} />
    </Suspense>
  )
}

/** One at a time in this page, however often the screen is mounted. */
let starting: Promise<void> | undefined

type GuestStartProps = { readonly onFail: () => void; readonly onAskSignIn: () => void }

/** Makes an account for somebody new. Once they are signed in, the application takes its place. */
export function GuestStart({ onFail, onAskSignIn }: GuestStartProps) {
  useMountEffect(() => {
    if (takeSignInRequest()) return onAskSignIn()
    starting ??= startGuest().finally(() => (starting = undefined))
    // If the gate still shows afterwards, the sign-in has failed, whatever the answer was.
    starting.then(onFail, onFail)
  })
  return <LoadingScreen message="Setting things up" />
}
