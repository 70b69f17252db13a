import { z } from '#core/zod.ts'
import { dateTime, filledText, id } from '../fields.ts'

/** What a person writes. */
export const written = {
  title: filledText(200),
  text: id.describe('What the model is told, as written'),
  position: z.number().describe('The lower comes first among those of one place'),
}

export type Instruction = z.output<typeof Instruction>
export const Instruction = z.object({
  id: z.string(),
  ...written,
  createdBy: z.string(),
  createdAt: dateTime,
  updatedAt: dateTime,
})
