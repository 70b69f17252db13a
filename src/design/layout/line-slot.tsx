import * as stylex from '@stylexjs/stylex'
import { styled } from '../styles/styled.tsx'

/** As high as one line, so that an icon in it is centred on the first line of the text beside it. */
export const LineSlot = styled('span', () => stylex.props(styles.slot))

const styles = stylex.create({
  slot: { alignItems: 'center', display: 'flex', flexShrink: 0, height: '1lh', justifyContent: 'center' },
})
