import type { ComponentProps, ElementType, ReactElement } from 'react'
import { joinClassNames, mergeClassName } from './class-names.ts'

type Look = () => { readonly className?: string }

/** An element or a part with looks of its own, to which its users may add a class. */
export function styled<Tag extends ElementType>(
  tag: Tag,
  look: Look,
  defaults?: Partial<ComponentProps<Tag>> & { readonly 'data-slot'?: string },
): (props: ComponentProps<Tag>) => ReactElement
export function styled(Part: ElementType, look: Look, defaults?: object) {
  let own: string | undefined
  return ({ className, ...rest }: { readonly className?: string | (() => string) }) => {
    own ??= look().className
    const all = typeof className === 'function' ? mergeClassName(own, className) : joinClassNames(own, className)
    return <Part {...defaults} {...rest} className={all} />
  }
}
