import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'

export function mount(element: ReactNode): HTMLElement {
  const host = document.body.appendChild(document.createElement('div'))
  flushSync(() => createRoot(host).render(element))
  return host
}

type Props = {
  readonly labels: readonly string[]
  readonly selected?: string
  readonly isHidden?: (label: string) => boolean
}

/** An open list in plain React, right after what it belongs to: the measure for lists of the kit. */
export const PlainOptions = ({ labels, selected, isHidden }: Props) => (
  <div role="listbox" popover="manual" tabIndex={-1} ref={place}>
    {labels.map(label => (
      <div
        key={label}
        id={label}
        role="option"
        tabIndex={-1}
        aria-selected={label === selected}
        hidden={isHidden?.(label)}
        data-slot="plain-item"
        onClick={handle}
        onPointerMove={handle}
        onPointerDown={handle}
        onMouseDown={handle}
      >
        {label}
      </div>
    ))}
  </div>
)

const handle = () => {}

/** Shows the list below its field or button, as every popup does in some way. */
function place(list: HTMLElement | null) {
  const box = list?.previousElementSibling?.getBoundingClientRect()
  if (!list || !box) return
  list.showPopover()
  const fits = box.bottom + list.offsetHeight < innerHeight
  list.style.top = `${fits ? box.bottom : 0}px`
}
