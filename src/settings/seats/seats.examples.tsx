import { MwStack } from '#design/layout/stacks.tsx'
import { MemberSeatSetting, SeatsSetting } from './seats-setting.tsx'
import { SeatPlanDialog, ServerKindSetting } from './server-kind-setting.tsx'
import { GiveSeatDialog } from './use-give-seat.tsx'

const AT = Date.parse('2026-11-27T12:00:00.000Z')
const nothing = () => {}
const seats = { held: 3, paid: 3, chatOnly: 2, chatOnlyCap: 15 }
const on = { onAsk: nothing, onApprove: nothing, onDecline: nothing }

export const examples = {
  'for who gives seats': (
    <SeatsSetting
      seats={seats}
      requests={[{ id: 'p', name: 'Priya', at: AT }]}
      members={[{ id: 'p', name: 'Priya' }]}
      {...on}
    />
  ),
  'for everybody': (
    <MwStack gap={4}>
      <SeatsSetting seats={seats} own={{ seat: false }} {...on} />
      <SeatsSetting seats={{ ...seats, paid: 1 }} own={{ seat: false, askedAt: AT }} {...on} />
      <SeatsSetting seats={seats} own={{ seat: false, answer: { ok: false, at: AT } }} {...on} />
    </MwStack>
  ),
  'one member': (
    <MwStack gap={4}>
      <MemberSeatSetting name="Priya" seat onGive={nothing} onTake={nothing} />
      <MemberSeatSetting name="Lucia" seat={false} onGive={nothing} onTake={nothing} />
    </MwStack>
  ),
  'kinds of servers': (
    <MwStack gap={4}>
      <ServerKindSetting kind="business" isPublic={false} mayPay onPay={nothing} />
      <ServerKindSetting kind="business" endsAt={AT} isPublic={false} mayPay onPay={nothing} />
      <ServerKindSetting kind="community" isPublic mayPay onPay={nothing} />
    </MwStack>
  ),
}

export const coveringExamples = {
  'a seat that costs': (
    <GiveSeatDialog name="Priya" charge={{ seats: 4, priceCents: 3000 }} onClose={nothing} onGive={nothing} />
  ),
  'choosing seats': <SeatPlanDialog business={false} onClose={nothing} onPay={nothing} />,
}
