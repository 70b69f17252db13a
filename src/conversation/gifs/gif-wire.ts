import { z } from '#core/zod.ts'

/** Sizes come as numbers or as decimal text. */
const size = z.coerce.number()
export const wirePicture = z.object({ url: z.string(), width: size, height: size })
export const wireTitle = z.string().nullish()

/** The elements of a list that have the expected form; what a provider adds or leaves out elsewhere doesn't matter. */
export const usable = <Element>(list: readonly unknown[], element: z.ZodType<Element>): readonly Element[] =>
  list.flatMap(value => {
    const { data } = element.safeParse(value)
    return data === undefined ? [] : [data]
  })
