import * as stylex from '@stylexjs/stylex'
import { createContext, type ReactNode, useContext } from 'react'
import { MwMessageAccentText } from '#design/message/accent-text.tsx'
import { surfaceStyles } from '#design/styles/surface-styles.ts'
import { HoverCardContent, HoverCardRoot, HoverCardTrigger } from '#kit/overlays/hover-card/hover-card-parts.tsx'
import { hoverCard } from '#kit/overlays/hover-card/hover-card.ts'
import { useHandle } from '#kit/core/parts/part-scope.ts'

const OPEN_AFTER_MS = 350
const CLOSE_AFTER_MS = 150

type Cards = (name: string) => ReactNode

const ProfileCards = createContext<Cards | undefined>(undefined)

/** Gives the mentions below it a card for each name; nothing where there is none. They share one popup. */
export const ProfileCardProvider = ({ card, children }: { readonly card: Cards; readonly children: ReactNode }) => (
  <HoverCardRoot delay={OPEN_AFTER_MS} closeDelay={CLOSE_AFTER_MS}>
    <ProfileCards value={card}>{children}</ProfileCards>
    <HoverCardContent side="top" align="start" keepMounted aria-label="Profile card" className={popup}>
      {({ payload }) => typeof payload === 'string' && card(payload)}
    </HoverCardContent>
  </HoverCardRoot>
)

type MentionChipProps = { readonly name: string; readonly children?: ReactNode }

/** Somebody's name in a message. It opens their card, where there is one. */
export function MentionChip({ name, children }: MentionChipProps) {
  const hasCard = Boolean(useContext(ProfileCards)?.(name))
  return hasCard ? <MentionWithCard name={name} /> : <MwMessageAccentText>{children}</MwMessageAccentText>
}

function MentionWithCard({ name }: { readonly name: string }) {
  const popup = useHandle(hoverCard)
  return (
    <MwMessageAccentText>
      <HoverCardTrigger
        href={`#@${encodeURIComponent(name.toWellFormed())}`}
        payload={name}
        onClick={event => {
          event.preventDefault()
          void popup?.api.open({ payload: name, anchor: event.currentTarget, event: event.nativeEvent })
        }}
        {...stylex.props(styles.link)}
      >
        {`@${name}`}
      </HoverCardTrigger>
    </MwMessageAccentText>
  )
}

const styles = stylex.create({
  link: { color: 'inherit', textDecoration: 'none' },
  card: { maxHeight: 'var(--available-height)', maxWidth: 'var(--available-width)', overflowY: 'auto' },
})

const { className: popup } = stylex.props(surfaceStyles.popup, styles.card)
