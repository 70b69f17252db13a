import { Button, type ButtonProps } from './button.tsx'

/** A button that looks like a link and stands in a text. */
export const LinkButton = (props: ButtonProps) => <Button variant="link" size="inline" {...props} />
