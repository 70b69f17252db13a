import { Button, type ButtonProps } from '#design/button/button.tsx'

type CancelButtonProps = Pick<ButtonProps, 'variant' | 'onClick'> & {
  /** What the dialog is for is under way. */
  readonly busy: boolean
}

/** Leaves a dialog. What was sent can't be called back, so from then on it doesn't say so. */
export const CancelButton = ({ busy, variant = 'outline', onClick }: CancelButtonProps) => (
  <Button type="button" variant={variant} onClick={onClick}>
    {busy ? 'Close' : 'Cancel'}
  </Button>
)
