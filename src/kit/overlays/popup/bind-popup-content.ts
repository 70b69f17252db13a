import { onPartProps, type Part } from '#kit/core/parts/part.ts'
import type { PopupBinding } from './popup-controller-options.ts'
import type { PopupInternal } from './popup-internal.ts'
import type { PopupContentProps } from './popup-parts.ts'

/** Hands the content's element to the popup, with what the page wants of it. */
export function bindPopupContent(
  element: HTMLElement,
  popup: PopupInternal,
  part: Part<PopupContentProps>,
): () => void {
  const { preset, rules, parts, press, presentation, control } = popup
  const { placement, side } = preset
  const binding: PopupBinding = {
    inline: part.props.inline,
    anchor: () => control.anchor ?? placement?.anchor(element, part.props.anchor, popup.returnTrigger),
    position:
      placement && (() => placement.options(part.props, { side, align: 'center', arrow: parts.element('arrow') })),
    rendered: follow => onPartProps(part, follow),
    initialFocus:
      press && (() => press.initialFocus(element, part.props.initialFocus, rules.preferredFocus?.(element))),
    chosenFocus: () => (part.props.initialFocus ?? 'auto') !== 'auto',
    backdrop: () => parts.element('backdrop'),
    ...rules.bind?.(),
  }
  preset.resetStyles?.bind(element)
  return presentation ? presentation.bind(element, binding) : popup.popup.bind(element, binding)
}
