import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { Card, MwCardBody, MwCardHeader } from '#design/card/card.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, Text } from '#design/type/text.tsx'
import { BotAvatar } from '#src/people/avatars/bot-avatar.tsx'

type NewBotCardProps = {
  readonly name: string
  /** What its face is drawn from. */
  readonly face: string
  readonly job: string
  readonly tone: string
  /** Where it will live. */
  readonly place?: string
  /** Buttons. */
  readonly children?: ReactNode
}

/** A bot that is being made from what somebody asked for. */
export const NewBotCard = ({ name, face, job, tone, place, children }: NewBotCardProps) => (
  <Card flat role="group" aria-label={`${name}, a new bot`} padding="small" {...stylex.props(styles.card)}>
    <MwCardHeader>
      <MwRow gap={3}>
        <BotAvatar seed={face} live />
        <MwStack gap={0}>
          <Text variant="itemTitle">{name}</Text>
          <Meta>Face: {face}</Meta>
        </MwStack>
      </MwRow>
    </MwCardHeader>
    <MwCardBody>
      <MwStack gap={3}>
        <Fact label="Its job">{job}</Fact>
        <Fact label="Its tone">{tone}</Fact>
        {place && <Fact label="Where it lives">{place}</Fact>}
        {children && <MwRow>{children}</MwRow>}
      </MwStack>
    </MwCardBody>
  </Card>
)

const Fact = ({ label, children }: { readonly label: string; readonly children: string }) => (
  <MwStack gap="0.5" role="group" aria-label={label}>
    <Meta>{label}</Meta>
    <Text>{children}</Text>
  </MwStack>
)

const styles = stylex.create({
  card: { maxWidth: `min(100%, ${dimensionTokens.widthContentNarrow})`, width: '100%' },
})
