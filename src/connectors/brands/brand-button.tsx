import * as stylex from '@stylexjs/stylex'
import { Button, type ButtonProps } from '#design/button/button.tsx'
import { brandButtonTheme } from '#design/tokens/themes.ts'
import { hasBrandColor } from './connector-brands.ts'

type BrandButtonProps = Omit<ButtonProps, 'className'> & {
  /** Of the service. An element around the button has its `connectorBrandStyle`. */
  readonly url: string
}

/** A button in the colour of the service that it is about, if that has one. */
export const BrandButton = ({ url, variant, ...rest }: BrandButtonProps) =>
  hasBrandColor(url) ? <Button {...rest} className={branded} /> : <Button {...rest} variant={variant} />

const { className: branded } = stylex.props(brandButtonTheme)
