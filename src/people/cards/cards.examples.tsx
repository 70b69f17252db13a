import { useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { MwPopoverContent } from '#design/overlays/popover.tsx'
import { PopoverRoot, PopoverTrigger } from '#kit/overlays/popover/popover-parts.tsx'
import { BotAvatar } from '../avatars/bot-avatar.tsx'
import { memberLook } from '../looks/member-look.ts'
import { FacePicker } from './face-picker.tsx'
import { LabelledSection, MemberCard, MemberSinceSection } from './member-card.tsx'

const mara = memberLook({ id: 'mara', name: 'Mara Lindqvist' }, { online: true })

function Faces() {
  const [face, setFace] = useState<string>('moss')
  return (
    <FacePicker value={face} onPick={setFace}>
      <button type="button" aria-label="Change the face">
        <BotAvatar seed={face} />
      </button>
    </FacePicker>
  )
}

export const examples = {
  cards: (
    <MwRow align="start" gap={6}>
      <MemberCard
        member={mara}
        lines={['mara', 'On the water']}
        about={<MemberSinceSection at={Date.UTC(2026, 2, 4)} />}
      >
        <Button>Message</Button>
        <Button variant="outline">Call</Button>
      </MemberCard>
      <MemberCard
        member={{ name: 'Scout', bot: true, seed: 'comet' }}
        lines={['Made by Mara']}
        about={<LabelledSection label="Job">Reads the forecast every morning.</LabelledSection>}
      />
      <MemberCard member={{ name: 'Somebody', initials: 'SO' }} />
    </MwRow>
  ),
  faces: Faces,
}

export const coveringExamples = {
  'a card in its popup': (
    <PopoverRoot defaultOpen>
      <PopoverTrigger render={<Button variant="outline" />}>Mara</PopoverTrigger>
      <MwPopoverContent flush align="start" aria-label="Mara’s profile">
        <MemberCard member={mara} lines={['mara']}>
          <Button>Message</Button>
        </MemberCard>
      </MwPopoverContent>
    </PopoverRoot>
  ),
}
