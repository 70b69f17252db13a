import { type ComponentProps, type ReactElement, Suspense, useState } from 'react'
import { MwPopoverContent } from '#design/overlays/popover.tsx'
import { lateScreen } from '#design/states/late-screen.tsx'
import { PopoverRoot, PopoverTrigger } from '#kit/overlays/popover/popover-parts.tsx'
import type { PlaceMark } from './place-mark.ts'

const MarkChoices = lateScreen(async () => (await import('./mark-choices.tsx')).MarkChoices)

export type MarkPickerProps = Pick<ComponentProps<typeof MwPopoverContent>, 'side' | 'align'> & {
  readonly mark: PlaceMark | undefined
  readonly onChange: (mark: PlaceMark | undefined) => void
  readonly label?: string
  readonly open?: boolean
  readonly onOpenChange?: (open: boolean) => void
  /** What opens it. */
  readonly children: ReactElement
}

/** Lets a person mark a place with an icon and a colour. */
export function MarkPicker(props: MarkPickerProps) {
  const { mark, onChange, label = 'Icon and color', side = 'bottom', align = 'start', children } = props
  const [isOpenHere, setOpenHere] = useState(false)
  const { open = isOpenHere, onOpenChange } = props
  const change = (next: boolean) => {
    setOpenHere(next)
    onOpenChange?.(next)
  }
  return (
    <PopoverRoot open={open} onOpenChange={change}>
      <PopoverTrigger render={children} onPointerEnter={() => void MarkChoices.preload()} />
      <MwPopoverContent flush side={side} align={align} aria-label={label} data-follow-ignore="">
        <Suspense>{open && <MarkChoices mark={mark} onChange={onChange} close={() => change(false)} />}</Suspense>
      </MwPopoverContent>
    </PopoverRoot>
  )
}
