import type { EnvironmentRules } from './environment-form.ts'
import { type EnvironmentSetting, environmentSetting, type EnvironmentSource } from './environment-setting.ts'

/** A repository's full name, such as "owner/web". `thingId` is what it is bound by. */
type BoundRepository = { readonly thingId: string; readonly name: string }

type LinksSource = EnvironmentSource & {
  readonly ownCode: boolean
  /** The first is the one that threads work in. */
  readonly repositories: readonly BoundRepository[]
  readonly link: (repository: { readonly name: string; readonly via?: string }) => Promise<void>
  readonly unlink: (thingId: string) => Promise<void>
  readonly makePrimary: (thingId: string) => Promise<void>
}

export type LinkedRepository = {
  readonly fullName: string
  /** It is the one that holds now. */
  readonly current: boolean
}

/** A project's repositories by name, and its environment. */
export type ProjectLinks = {
  readonly ready: boolean
  /** The project keeps code of its own. */
  readonly ownCode: boolean
  readonly environment?: EnvironmentSetting
  /** All their names. */
  readonly linked: readonly string[]
  readonly repositories: { readonly primary?: LinkedRepository; readonly repos: readonly string[] }
  /** Links one, in the place of the one that is named. It holds from now on. */
  readonly link: (name: string, replacing?: string) => Promise<void>
  /** Links one beside the one that is named, which goes on holding. */
  readonly add: (name: string, beside: string | undefined) => Promise<void>
  readonly unlink: (name: string) => Promise<void>
  readonly makePrimary: (name: string) => Promise<void>
}

export function projectLinks(source: LinksSource, rules: EnvironmentRules, serverId?: string): ProjectLinks {
  const { ready, ownCode, repositories } = source
  const linked = repositories.map(({ name }) => name)
  const [primary, ...repos] = linked
  const boundAs = (name: string) => repositories.find(bound => isSameRepository(bound.name, name))?.thingId
  const link = (name: string) => source.link({ name, ...(serverId && { via: serverId }) })
  const makePrimary = async (name: string) => {
    const thingId = boundAs(name)
    if (thingId) await source.makePrimary(thingId)
  }
  return {
    ready,
    ownCode,
    environment: environmentSetting(source, rules),
    linked,
    repositories: { ...(primary && { primary: { fullName: primary, current: true } }), repos },
    async link(name, replacing) {
      // Known before, since the new one may have the name of the old one.
      const replaced = replacing && !isSameRepository(replacing, name) ? boundAs(replacing) : undefined
      await link(name)
      await makePrimary(name) // one that was linked before stays where it was
      if (replaced) await source.unlink(replaced)
    },
    async add(name, beside) {
      await link(name)
      if (beside !== undefined) await makePrimary(beside)
    },
    async unlink(name) {
      const thingId = boundAs(name)
      if (thingId) await source.unlink(thingId)
    },
    makePrimary,
  }
}

/** Their host doesn't tell capital letters from small ones. */
export const isSameRepository = (a: string, b: string): boolean => a.toLowerCase() === b.toLowerCase()
