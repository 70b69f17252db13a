import { type ReactElement, useState } from 'react'
import { QuietButton } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item } from '#design/items/item.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { MwPopoverContent } from '#design/overlays/popover.tsx'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { PopoverRoot, PopoverTrigger } from '#kit/overlays/popover/popover-parts.tsx'
import { MemberIdentity } from '#src/people/avatars/member-identity.tsx'
import { EDGE_ROOM } from './member-cards.tsx'
import type { YourBot } from './people-props.ts'

type AddBotProps = {
  readonly yourBots: readonly YourBot[]
  readonly onAdd: (botId: string) => void
  readonly onSetup: () => void
}

/** Adds one of the person's bots to the place, or makes a new one. */
export const AddBotMenu = (props: AddBotProps) => (
  <BotPicker
    {...props}
    side="left"
    trigger={
      <IconButton
        icon="plus"
        iconSize="small"
        size="icon-extra-small"
        tone="muted"
        aria-label="Add a bot"
        title="Add a bot"
      />
    }
  />
)

type AddBotButtonProps = Partial<AddBotProps> & {
  readonly onSetup: () => void
  /** Closes the popup that the button stands in. */
  readonly close: () => void
}

export function AddBotButton({ yourBots = [], onAdd, onSetup, close }: AddBotButtonProps) {
  const content = (
    <>
      <MwIcon name="plus" />
      Add a bot
    </>
  )
  const closeAnd = (run: () => void) => () => {
    close()
    run()
  }
  if (yourBots.length === 0 || !onAdd) {
    return <QuietButton onClick={closeAnd(onSetup)}>{content}</QuietButton>
  }
  return (
    <BotPicker
      yourBots={yourBots}
      onAdd={id => closeAnd(() => onAdd(id))()}
      onSetup={closeAnd(onSetup)}
      side="bottom"
      trigger={<QuietButton>{content}</QuietButton>}
    />
  )
}

type BotPickerProps = AddBotProps & { readonly trigger: ReactElement; readonly side: 'left' | 'bottom' }

function BotPicker({ yourBots, onAdd, onSetup, trigger, side }: BotPickerProps) {
  const [isOpen, setOpen] = useState(false)
  const choose = (run: () => void) => () => {
    setOpen(false)
    run()
  }
  return (
    <PopoverRoot open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger render={trigger} />
      <MwPopoverContent flush tall side={side} align="start" collisionPadding={EDGE_ROOM} aria-label="Your bots">
        <MwStack padding={2} gap={1}>
          <MwItemGroup aria-label="Your bots">
            {yourBots.map(({ id, name, job }) => (
              <Item key={id} interactive size="small" render={<ButtonRoot onClick={choose(() => onAdd(id))} />}>
                <MemberIdentity member={{ name, bot: true, seed: id }} note={job} />
              </Item>
            ))}
          </MwItemGroup>
          <QuietButton align="start" onClick={choose(onSetup)}>
            <MwIcon name="plus" /> Set up a new bot
          </QuietButton>
        </MwStack>
      </MwPopoverContent>
    </PopoverRoot>
  )
}
