import type { ReactNode } from 'react'
import { Button } from '#design/button/button.tsx'
import { Reveal } from '#design/motion/reveal.tsx'
import { useLastAnswer } from '#src/lib/use-last-answer.ts'
import { Banner, MwBannerActions, MwBannerText } from '#design/notices/banner.tsx'

type AccountBannerProps = { readonly show: boolean; readonly text: string; readonly children: ReactNode }

/** Tells the person what their account lacks or is offered, above everything else. An open dialog covers its buttons. */
const AccountBanner = ({ show, text, children }: AccountBannerProps) => (
  <Reveal show={show} fade={false}>
    <Banner role={undefined}>
      <MwBannerText role="status">{text}</MwBannerText>
      <MwBannerActions>{children}</MwBannerActions>
    </Banner>
  </Reveal>
)

type GuestBannerProps = { readonly show: boolean; readonly onCreate: () => void; readonly onSignIn: () => void }

export const GuestBanner = ({ show, onCreate, onSignIn }: GuestBannerProps) => (
  <AccountBanner show={show} text="You're a guest. Create an account to keep your servers.">
    <Button size="small" variant="link" onClick={onSignIn}>
      Sign in
    </Button>
    <Button size="small" onClick={onCreate}>
      Create account
    </Button>
  </AccountBanner>
)

export const AddEmailBanner = ({ show, onAdd }: { readonly show: boolean; readonly onAdd: () => void }) => (
  <AccountBanner show={show} text="You sign in with an email now. Add yours to keep signing in.">
    <Button size="small" onClick={onAdd}>
      Add email
    </Button>
  </AccountBanner>
)

type OwnershipOfferBannerProps = {
  /** `from` is the name of whoever offers the server. */
  readonly offer?: { readonly from: string; readonly serverName: string }
  readonly onAnswer: (accept: boolean) => void
}

export function OwnershipOfferBanner({ offer, onAnswer }: OwnershipOfferBannerProps) {
  // The banner says the same while it closes.
  const text = useLastAnswer(
    offer && `${offer.from} offered you ${offer.serverName}. You'd own it, and its bots would bill your account.`,
  )
  return (
    <AccountBanner show={offer !== undefined} text={text ?? ''}>
      <Button
        size="small"
        variant="link"
        data-agent-confirm="Answers the offer of this server as you"
        onClick={() => onAnswer(false)}
      >
        No thanks
      </Button>
      <Button size="small" data-agent-confirm="Answers the offer of this server as you" onClick={() => onAnswer(true)}>
        Take it
      </Button>
    </AccountBanner>
  )
}
