import * as stylex from '@stylexjs/stylex'
import { gifPickerSizeTokens } from '#design/tokens/component-tokens.stylex.ts'
import { colorTokens, cornerTokens, spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'

export const gifStyles = stylex.create({
  popover: { width: 'max-content' },
  picker: { display: 'flex', flexDirection: 'column', width: gifPickerSizeTokens.widthDefault },
  content: {
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size2,
    height: gifPickerSizeTokens.heightDefault,
    // The search field and the choice of the provider stay in view.
    maxHeight: 'calc(var(--available-height, 100vh) - 6rem)',
    overflowY: 'auto',
    overscrollBehavior: 'contain',
    padding: spaceTokens.size2,
  },
  columns: { display: 'grid', gap: spaceTokens.size2, gridTemplateColumns: '1fr 1fr' },
  column: { display: 'flex', flexDirection: 'column', gap: spaceTokens.size2, minWidth: 0 },
  item: {
    aspectRatio: 1,
    backgroundColor: colorTokens.backgroundNeutralTint,
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'none',
    cursor: 'pointer',
    display: 'block',
    margin: 0,
    outlineColor: colorTokens.borderSelected,
    outlineOffset: strokeTokens.offsetOutline,
    outlineStyle: { default: 'none', ':is([data-active])': 'solid' },
    outlineWidth: strokeTokens.widthOutline,
    overflow: 'hidden',
    padding: 0,
    width: '100%',
  },
  image: { display: 'block', height: '100%', objectFit: 'cover', width: '100%' },
  block: { borderRadius: cornerTokens.cornerMedium, display: 'block', height: 'auto', width: '100%' },
  heading: { color: colorTokens.textMuted, margin: 0 },
  notice: {
    color: colorTokens.textMuted,
    margin: 0,
    marginBlock: 'auto',
    paddingInline: spaceTokens.size4,
    textAlign: 'center',
  },
  footer: {
    alignItems: 'center',
    borderBlockStartColor: colorTokens.borderDefault,
    borderBlockStartStyle: 'solid',
    borderBlockStartWidth: strokeTokens.widthHairline,
    color: colorTokens.textMuted,
    display: 'flex',
    gap: spaceTokens.size2,
    justifyContent: 'space-between',
    padding: spaceTokens.size2,
  },
})
