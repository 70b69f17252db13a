import { useState } from 'react'
import { SmallButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { NameDialog } from '#src/forms/name-dialog.tsx'
import { MINE, textIn } from '#src/host/drafts/drafts.ts'

type BotRemixButtonProps = {
  readonly id: string
  readonly name: string
  readonly onRemix: (request: string) => Promise<NonNullable<unknown>>
  readonly className?: string
}

/** Makes a new bot out of a copy of one. */
export function BotRemixButton({ id, name, onRemix, className }: BotRemixButtonProps) {
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <SmallButton className={className} onClick={() => setOpen(true)}>
        <MwIcon name="duplicate" size="small" />
        Remix
      </SmallButton>
      {isOpen && (
        <NameDialog
          title={`Remix ${name}`}
          description={`A new bot starts with a copy of ${name}'s files and works on its own job. ${name} keeps going as it was.`}
          placeholder="Make it dark, and add a high score"
          action="Remix"
          place={textIn(MINE, `remix:${id}`)}
          onSubmit={onRemix}
          onClose={() => setOpen(false)}
        />
      )}
    </>
  )
}
