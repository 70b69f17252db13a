import { SmallButton } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { type BotScreenSession, botScreenSessions } from '../screen-tool/screen-stores.ts'
import { stopWalks } from './current-walk.ts'
import { Pill, Quiet } from './pill.tsx'

/** Says which bot leads the person around, and ends that. */
export const BotWalkBar = ({ walk: { bot, step, carryOn } }: { readonly walk: BotScreenSession }) => (
  <Pill data-slot="bot-walk-bar">
    <MwIcon name="bot" />
    {carryOn ? (
      `${bot} stopped showing you around`
    ) : (
      <span>
        {`${bot} is guiding you`}
        {step && <Quiet>{` · ${step}`}</Quiet>}
      </span>
    )}
    {carryOn ? (
      <>
        <SmallButton aria-label={`Carry on with ${bot}`} onClick={carryOn}>
          Carry on
        </SmallButton>
        <IconButton icon="close" aria-label="Close" onClick={() => botScreenSessions.set([])} />
      </>
    ) : (
      <SmallButton aria-label={`Stop ${bot}`} onClick={() => stopWalks(botScreenSessions.get())}>
        Stop
      </SmallButton>
    )}
  </Pill>
)
