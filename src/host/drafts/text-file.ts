import { z } from '#core/zod.ts'

/** A file that the backend has, and that goes with a text. */
export const textFile = z
  .object({
    key: z.string(),
    name: z.string(),
    type: z.string(),
    size: z.number(),
    width: z.number().optional(),
    height: z.number().optional(),
  })
  .readonly()
