import type { App } from 'electron'
import type { RuntimeContext } from './context.ts'
import type { MenuDefinition, TrayDefinition } from './menu.ts'
import type { HostDocument, RendererFile } from './page-files.ts'
import type { Router } from './procedure.ts'
import type { StoreTable } from './stores.ts'
import type { CreatedWindow, WindowDefinition, WindowName } from './windows.ts'

/** The application's own steps in the life of the process. */
export type MainDefinition<Context> = {
  /** Comes before the single-instance lock, whose scope is the profile folder. */
  readonly beforeReady?: (start: { readonly app: App; readonly mode: 'production' | 'development' }) => void
  readonly ready?: (context: Context) => void
  /** Comes before the window's page loads. */
  readonly windowCreated?: (created: CreatedWindow) => void
  /** A link of the application's own scheme was opened. */
  readonly link?: (link: { readonly url: URL }) => void
  /** The system asks the application to come forward. */
  readonly activate?: () => void
  /** The application quits when this is done, or when it is asked to once more. */
  readonly dispose?: () => Promise<void>
}

/** All that the runtime has to know of the application. */
export type ApplicationDefinition<Stores extends StoreTable> = {
  readonly main: MainDefinition<RuntimeContext<Stores>>
  readonly windows: Readonly<Record<WindowName, WindowDefinition>>
  readonly menu: MenuDefinition<RuntimeContext<Stores>>
  readonly tray: TrayDefinition<RuntimeContext<Stores>>
  readonly stores: Stores
  /** What pages may ask for, beside the runtime's own router `app`. */
  readonly routers: Readonly<Record<string, Router>>
  /** The scheme of the links that open the application. */
  readonly scheme: string
  /** Handed to the bridge script of every window. */
  readonly windowArguments?: readonly string[]
  /** Finds the file that an applied page bundle has for a path; nothing leaves it to the shipped pages. */
  readonly resolveRendererFile?: (path: string) => RendererFile | undefined | Promise<RendererFile | undefined>
  /** What the application's own pages may use. */
  readonly permissions: readonly string[]
  /** The Content-Security-Policy of every file of the pages. */
  readonly csp: string
  /** Small documents under other hosts of the pages' scheme, by host: each has a policy of its own. */
  readonly otherHosts?: Readonly<Record<string, HostDocument>>
}

export const defineMain = <Context>(definition: MainDefinition<Context>): MainDefinition<Context> => definition
