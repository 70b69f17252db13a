import { safeRecord, z } from '#core/zod.ts'
import { dateTime, filledText, textUpTo, trimmedText } from '../fields.ts'

/** Of packages, variables, secrets and hosts. */
export const name = filledText(200)
export const environmentKey = trimmedText(200)
export const hosts = z.array(name).min(1).max(32)
export const prefix = textUpTo(100)

/** What a person sets. */
export const Fields = z.object({
  name: trimmedText(200),
  setup: textUpTo(50_000).describe('A shell script that runs once when the sandbox starts'),
  packages: z.array(name).describe('Installed before the setup runs'),
  variables: safeRecord(name, z.string()).describe('Set in every command. Nothing secret belongs here'),
  secrets: z.array(name).describe('The names of the secrets that the setup needs'),
  allow: z.array(name).optional().describe('The hosts that a command may reach. Absent means any, an empty list none'),
})

/** Null as `allow` lets commands reach any host again. */
export const Patch = Fields.extend({ allow: Fields.shape.allow.nullable() }).partial()

/** A secret that requests to its hosts carry. Its value is never shown. */
export const HostSecret = z.object({
  id: z.string(),
  name,
  hosts,
  header: name.describe('Such as `Authorization`'),
  prefix: prefix.describe('What stands before the value, such as `Bearer`'),
})

export type Environment = z.output<typeof Environment>
export const Environment = z.object({
  ...Fields.shape,
  id: z.string(),
  key: environmentKey.optional().describe('Picked by the maker, and unique within the place'),
  placeId: z.string(),
  hostSecrets: z.array(HostSecret).optional(),
  createdBy: z.string(),
  createdAt: dateTime,
  updatedAt: dateTime,
})

/** A machine that was used without asking first. */
export type MachineUse = z.output<typeof MachineUse>
export const MachineUse = z.object({
  id: z.string(),
  placeId: z.string(),
  subjectId: z.string().describe('Who used it, such as a thread'),
  machine: z.string().describe('What was used, in words'),
  why: z.string(),
  cost: textUpTo(300).optional().describe('In words, such as a number of credits an hour'),
  at: dateTime,
})
