import type { AgentCard, Auth } from '#modules/connector/data.ts'

export type ConnectorTool = {
  readonly name: string
  readonly description?: string
  /** It only reads. */
  readonly readOnly?: boolean
}

/** A connector as a list shows it. Its name is also its key there. */
export type ConnectorRowData = {
  readonly name: string
  readonly url: string
  /** Without one it is an MCP server. */
  readonly protocol?: 'mcp' | 'a2a'
  readonly status: 'ready' | 'needs_sign_in' | 'failed' | 'unknown'
  /** Why it needs a sign-in or fails. */
  readonly error?: string
  readonly tools: readonly ConnectorTool[]
  readonly agentCard?: { readonly description?: string; readonly skills: readonly AgentSkill[] }
  /** It holds a sign-in of its own that last worked. */
  readonly signedIn: boolean
}

type AgentSkill = { readonly id: string; readonly name: string; readonly description?: string }

/** What a list of connectors shows, and what can be done with them. A failure is an `Error` that says what to read. */
export type ConnectorSource = Partial<ConnectorAdding> & {
  /** Nothing while they are read. */
  readonly items: readonly ConnectorRowData[] | undefined
  /** Answers false when it opened no page to sign in at, so that nobody waits for one. */
  readonly onConnect: (name: string, settings?: AdvancedSettings) => Promise<boolean | void>
  readonly onCheck: (name: string) => Promise<void>
  /** Only where signing out leaves the connector there. */
  readonly onDisconnect?: (name: string) => Promise<void>
  /** Reads them anew. */
  readonly onRefresh: () => Promise<readonly ConnectorRowData[]>
  readonly onRemove?: (name: string) => Promise<void>
}

export type ConnectorAdding = {
  readonly onAdd: (connector: NewConnector, settings?: AdvancedSettings) => Promise<void>
  readonly onSearch: (query: string) => Promise<readonly DirectoryListing[]>
  readonly onDiscoverAgent?: (url: string) => Promise<AgentCard>
}

export type NewConnector = { readonly name: string; readonly url: string; readonly protocol?: 'mcp' | 'a2a' }
export type AdvancedSettings = { readonly auth?: Auth; readonly token?: string }

/** A service that can be added. */
export type DirectoryListing = {
  readonly id: string
  readonly title: string
  readonly description: string
  readonly url: string
  /** The address of a picture. */
  readonly icon?: string
  readonly website?: string
  /** The makers of the application have tried it. */
  readonly reviewed?: boolean
}
