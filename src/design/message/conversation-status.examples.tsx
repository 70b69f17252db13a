import { useState } from 'react'
import { Avatar, MwAvatarFallback } from '../avatar/avatar.tsx'
import { Button } from '../button/button.tsx'
import { MwMessageJumpToPresent } from './jump-to-present.tsx'
import { MwMessageTyping, MwMessageTypingAvatar, MwMessageTypingAvatars, MwMessageTypingName } from './typing.tsx'

const typist = (initial: string, isBot = false) => (
  <MwMessageTypingAvatar key={initial} still={isBot}>
    <Avatar size="extraSmall" tone={isBot ? 'violet' : 'teal'}>
      <MwAvatarFallback>{initial}</MwAvatarFallback>
    </Avatar>
  </MwMessageTypingAvatar>
)

function Jump() {
  const [isShown, setIsShown] = useState(true)
  return (
    <div style={{ border: '1px solid', height: 120, position: 'relative' }}>
      <Button onClick={() => setIsShown(shown => !shown)}>Scroll</Button>
      <MwMessageJumpToPresent shown={isShown} />
    </div>
  )
}

export const examples = {
  'somebody types': (
    <MwMessageTyping>
      <MwMessageTypingName>Mara</MwMessageTypingName> is typing…
    </MwMessageTyping>
  ),
  'people and a bot type': (
    <MwMessageTyping>
      <MwMessageTypingAvatars>{[typist('M'), typist('T'), typist('R', true)]}</MwMessageTypingAvatars>
      <MwMessageTypingName>Mara</MwMessageTypingName>, <MwMessageTypingName>Tomás</MwMessageTypingName> and{' '}
      <MwMessageTypingName>Release helper</MwMessageTypingName> are typing…
    </MwMessageTyping>
  ),
  'jump to present': Jump,
  'above the composer': (
    <div style={{ border: '1px solid', height: 40, marginTop: 40, position: 'relative' }}>
      <MwMessageJumpToPresent placement="above">3 new messages</MwMessageJumpToPresent>
    </div>
  ),
}
