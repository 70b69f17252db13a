import type { ComponentProps } from 'react'
import { Avatar, MwAvatarFallback } from '../avatar/avatar.tsx'
import { Button } from '../button/button.tsx'
import { MwRow } from '../layout/stacks.tsx'
import { MwCardCover } from './card-cover.tsx'
import { Card, MwCardBody, MwCardDescription, MwCardFooter, MwCardHeader, MwCardTitle, MwCardTrigger } from './card.tsx'

const PICTURE = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="320" height="160"><rect width="320" height="160" fill="steelblue"/><circle cx="250" cy="50" r="30" fill="moccasin"/><path d="M0 160V110q80-50 160 0t160 0v50z" fill="midnightblue"/></svg>',
)}`

const Harborlight = ({ children, ...card }: ComponentProps<typeof Card>) => (
  <Card {...card} style={{ width: 280 }}>
    {children}
    <MwCardHeader>
      <MwCardTitle>Harborlight</MwCardTitle>
      <MwCardDescription>A place to talk about boats</MwCardDescription>
    </MwCardHeader>
    <MwCardBody>Twelve people are here now.</MwCardBody>
    <MwCardFooter>
      <Button size="small">Join</Button>
    </MwCardFooter>
  </Card>
)

const Pressable = ({ preview }: { readonly preview?: string }) => (
  <Card flat padding="small" style={{ width: 280 }}>
    <MwCardTrigger data-preview={preview}>Morning call</MwCardTrigger>
    Mara and two others
    <Button size="small" variant="secondary">
      Leave
    </Button>
  </Card>
)

export const examples = {
  variants: (
    <MwRow align="start">
      <Harborlight />
      <Harborlight flat />
      <Harborlight variant="placeholder" />
      <Harborlight variant="soft" />
      <Harborlight padding="large" />
    </MwRow>
  ),
  covers: (
    <MwRow align="start">
      <Harborlight>
        <MwCardCover src={PICTURE}>
          <Avatar size="large" tone="teal">
            <MwAvatarFallback>H</MwAvatarFallback>
          </Avatar>
        </MwCardCover>
      </Harborlight>
      <Harborlight>
        <MwCardCover variant="accent" />
      </Harborlight>
      <Harborlight>
        <MwCardCover src="data:image/png,broken" tint="darkseagreen" />
      </Harborlight>
    </MwRow>
  ),
  'pressable as a whole': (
    <MwRow>
      <Pressable />
      <Pressable preview="hover" />
      <Pressable preview="focus" />
    </MwRow>
  ),
  glass: (
    <div
      data-preview=""
      style={{ background: 'repeating-linear-gradient(45deg, tomato 0 24px, gold 24px 48px)', padding: 24 }}
    >
      <MwRow align="start">
        {(['base', 'content', 'overlay', 'liquid'] as const).map(glass => (
          <Harborlight key={glass} glass={glass} />
        ))}
      </MwRow>
    </div>
  ),
}
