import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, type DragEvent, useState } from 'react'
import { DropOverlay } from '#src/conversation/composer/drop-overlay.tsx'

type FileDropAreaProps = Omit<ComponentProps<'div'>, 'className' | 'style'> & {
  /** Says where the files go. */
  readonly title: string
  readonly description: string
  /** Without it files can't be dropped. */
  readonly onFiles?: (files: Iterable<File>) => void
}

const hasFiles = ({ dataTransfer }: DragEvent) => dataTransfer.types.includes('Files')

/** A pane onto which files can be dropped. */
export function FileDropArea({ title, description, onFiles, children, ...rest }: FileDropAreaProps) {
  const [isOver, setOver] = useState(false)
  const handlers = onFiles && {
    onDragOver(event: DragEvent) {
      if (!hasFiles(event)) return
      event.preventDefault()
      setOver(true)
    },
    onDragLeave({ currentTarget, relatedTarget }: DragEvent) {
      if (!(relatedTarget instanceof Node && currentTarget.contains(relatedTarget))) setOver(false)
    },
    onDrop(event: DragEvent) {
      setOver(false)
      if (!hasFiles(event)) return
      event.preventDefault()
      onFiles(event.dataTransfer.files)
    },
  }
  return (
    <div {...rest} {...handlers} {...stylex.props(styles.area)}>
      {children}
      <DropOverlay open={isOver} title={title} description={description} />
    </div>
  )
}

const styles = stylex.create({
  area: { display: 'flex', flexDirection: 'column', flexGrow: 1, minHeight: 0, minWidth: 0, position: 'relative' },
})
