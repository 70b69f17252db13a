import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, type ReactNode, useId } from 'react'
import { Button } from '#design/button/button.tsx'
import { type IconName, MwIcon } from '#design/icons/icon.tsx'
import { MwPopoverContent } from '#design/overlays/popover.tsx'
import { mergeClassName } from '#design/styles/class-names.ts'
import { dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { MwHeading } from '#design/type/heading.tsx'
import { PopoverRoot, PopoverTrigger } from '#kit/overlays/popover/popover-parts.tsx'

type PanelPopoverProps = Omit<ComponentProps<typeof MwPopoverContent>, 'children' | 'aria-label'> & {
  readonly icon: IconName
  readonly label: string
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  /** Stands over the button's icon, and describes it. */
  readonly indicator?: ReactNode
  readonly children: ReactNode
}

/** A button in a header that opens a list below it. */
export function PanelPopover(props: PanelPopoverProps) {
  const { icon, label, open, onOpenChange, indicator, className, children, ...rest } = props
  const news = useId()
  return (
    <PopoverRoot open={open} onOpenChange={onOpenChange}>
      <PopoverTrigger
        render={<Button variant="ghost" tone="muted" size="icon" aria-label={label} title={label} />}
        aria-describedby={indicator ? news : undefined}
      >
        <MwIcon name={icon} />
        <span id={news}>{indicator}</span>
      </PopoverTrigger>
      <MwPopoverContent flush align="end" {...rest} aria-label={label} className={mergeClassName(popup, className)}>
        {open && children}
      </MwPopoverContent>
    </PopoverRoot>
  )
}

type HeadingProps = { readonly icon: IconName; readonly children: ReactNode }

export const PanelHeading = ({ icon, children }: HeadingProps) => (
  <MwHeading {...stylex.props(styles.heading)}>
    <MwIcon name={icon} />
    {children}
  </MwHeading>
)

const styles = stylex.create({
  popup: {
    maxHeight: `min(${dimensionTokens.heightPopupMaximum}, 80dvh)`,
    maxWidth: `calc(100vw - ${spaceTokens.size8})`,
    width: dimensionTokens.widthDrawer,
  },
  heading: { alignItems: 'center', display: 'flex', gap: spaceTokens.size2 },
})
const { className: popup } = stylex.props(styles.popup)
