import { Button, type ButtonProps } from '#design/button/button.tsx'

type CancelButtonProps = Pick<ButtonProps, 'variant' | 'onClick'> & {
  /** What the dialog is for is under way. */
  readonly busy: boolean
  /** Of the button until then. */
  readonly label?: string
}

/** Leaves a dialog. What was sent can't be called back, so from then on it doesn't say so. */
export const CancelButton = ({ busy, label = 'Cancel', variant = 'outline', onClick }: CancelButtonProps) => (
  <Button variant={variant} onClick={onClick}>
    {busy ? 'Close' : label}
  </Button>
)
