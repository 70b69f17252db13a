import { z } from '#core/zod.ts'

/** The version of the main process's interface that this application offers to its pages. */
export const SHELL_API = 1

const MANIFEST_DOMAIN = 'quorvex-renderer-manifest-v1'

const idSchema = z.string().regex(/^[\w.-]{1,64}$/)

/** The identity of the pages that come with a build of the application. */
export const rendererMetaSchema = z.object({
  id: idSchema,
  shellApi: z.int().positive(),
  builtAt: z.string().min(1).optional(),
})

export const rendererFileSchema = z.object({
  sha512: z.string().regex(/^[0-9a-f]{128}$/),
  size: z.int().min(0),
})

export const rendererSignatureSchema = z.object({
  alg: z.enum(['ed25519', 'ml-dsa-87']),
  /** Names the publisher's key. */
  kid: idSchema,
  /** In base64url. */
  sig: z.string().regex(/^[\w-]+$/),
})

/** A page bundle as the backend publishes it: each file by its path, digest and size. */
export const rendererManifestSchema = z.object({
  id: idSchema,
  shellApi: z.int().positive(),
  builtAt: z.string().min(1),
  files: z.record(z.string().min(1), rendererFileSchema),
  signature: rendererSignatureSchema.optional(),
})

export type RendererFile = z.output<typeof rendererFileSchema>
export type RendererSignature = z.output<typeof rendererSignatureSchema>
export type RendererManifest = z.output<typeof rendererManifestSchema>

/** The text that the publisher signs. */
export function canonicalManifestPayload({ id, shellApi, builtAt, files }: RendererManifest): string {
  // Not the person's own language: some sort `aa` after `z`, and the signature would fail there.
  const { compare } = new Intl.Collator('en')
  const members = Object.entries(files)
    .toSorted(([a], [b]) => compare(a, b))
    .map(([path, { sha512, size }]) => `${JSON.stringify(path)}:${JSON.stringify({ sha512, size })}`)
  // Joined by hand, because an object moves names that are numbers to its front.
  const head = JSON.stringify({ id, shellApi, builtAt }).slice(0, -1)
  return `${MANIFEST_DOMAIN}\n${head},"files":{${members.join(',')}}}`
}
