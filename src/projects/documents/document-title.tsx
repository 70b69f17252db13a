import { type KeyboardEvent, useRef, useState } from 'react'
import { Input } from '#design/fields/input.tsx'
import { MwHeading } from '#design/type/heading.tsx'

type DocumentTitleProps = {
  readonly title: string
  readonly canEdit: boolean
  /** Answers whether it was saved. */
  readonly onSave: (title: string) => Promise<boolean>
}

const MAX_TITLE = 200

/** A heading that can be typed over. */
export function DocumentTitle({ title, canEdit, onSave }: DocumentTitleProps) {
  const [shown, setShown] = useState(title)
  const [text, setText] = useState(title)
  const isCancelled = useRef(false)
  if (shown !== title) {
    setShown(title)
    setText(title)
  }
  if (!canEdit) return <MwHeading level="h3">{title}</MwHeading>

  const commit = async () => {
    const next = text.trim()
    if (isCancelled.current || !next || next === title) setText(title)
    else if (!(await onSave(next))) setText(title)
    isCancelled.current = false
  }
  const press = ({ key, currentTarget }: KeyboardEvent<HTMLElement>) => {
    if (key !== 'Enter' && key !== 'Escape') return
    isCancelled.current = key === 'Escape'
    currentTarget.blur()
  }
  return (
    <MwHeading level="h3">
      <Input
        variant="plain"
        aria-label="Document title"
        maxLength={MAX_TITLE}
        value={text}
        onValueChange={setText}
        onKeyDown={press}
        onBlur={() => void commit()}
      />
    </MwHeading>
  )
}
