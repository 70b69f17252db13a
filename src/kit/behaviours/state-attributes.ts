import type { Attributes } from '#kit/core/parts/part.ts'

/** What styles see of a part that opens. */
export const openAttrs = (open: boolean): Attributes => ({
  'data-open': open ? '' : null,
  'data-closed': open ? null : '',
})

export function setOpenAttrs(element: Element, open: boolean) {
  element.toggleAttribute('data-open', open)
  element.toggleAttribute('data-closed', !open)
}

/** What styles see of a part that is checked. */
export const checkedAttrs = (checked: boolean | 'indeterminate'): Attributes => ({
  'data-checked': checked === true ? '' : null,
  'data-unchecked': checked === false ? '' : null,
  'data-indeterminate': checked === 'indeterminate' ? '' : null,
})
