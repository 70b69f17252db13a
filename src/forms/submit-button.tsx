import { Button, type ButtonProps } from '#design/button/button.tsx'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'

type SubmitButtonProps = Omit<ButtonProps, 'type' | 'children'> & { readonly busy: boolean; readonly children: string }

/** Sends its form. It can't be pressed, and says so, while that is under way. */
export const SubmitButton = ({ busy, disabled, children, ...rest }: SubmitButtonProps) => (
  <Button {...rest} type="submit" disabled={disabled || busy} aria-busy={busy}>
    <MwButtonSpinner />
    {children}
  </Button>
)
