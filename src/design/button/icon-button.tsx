import { MwIcon, type MwIconProps } from '../icons/icon.tsx'
import { Button, type ButtonProps } from './button.tsx'

type IconButtonProps = ButtonProps & {
  readonly icon: MwIconProps['name']
  readonly iconSize?: MwIconProps['size']
}

/** A button that only shows an icon: its label says what it does. */
export const IconButton = ({ icon, iconSize, ...rest }: IconButtonProps) => (
  <Button variant="ghost" size="icon-small" {...rest}>
    <MwIcon name={icon} size={iconSize} />
  </Button>
)
