import { createRootRouteWithContext, createRoute, retainSearchParams, stripSearchParams } from '@tanstack/react-router'
import { channelSearch, channelTab, changeSearch, messageSearch, rootSearch } from '#src/navigation/route-search.ts'
import {
  AddBot,
  DevWindow,
  DirectProject,
  FindServers,
  JoinInvite,
  JoinPublic,
  ModuleBoard,
  ModuleThread,
  OpsConsole,
  ServerCards,
  ServerChanges,
  ServerHealth,
} from './late-screens.ts'
import { RootLayout } from './root-layout.tsx'
import type { RouterContext } from './router-warmers.ts'
import {
  ChannelScreen,
  DmHome,
  ServerCardsScreen,
  ServerChangesScreen,
  ServerHealthScreen,
  ServerHome,
  WorkspaceLayout,
} from './workspace-screens.ts'

// Loaders only start what they warm: no navigation waits for data.

const root = createRootRouteWithContext<RouterContext>()({
  validateSearch: rootSearch,
  search: { middlewares: [retainSearchParams(['ff'])] },
  component: RootLayout,
})

const workspaceRoute = createRoute({ getParentRoute: () => root, id: '_workspace', component: WorkspaceLayout })
const indexRoute = createRoute({ getParentRoute: () => workspaceRoute, path: '/', component: ServerHome })
const fallbackRoute = createRoute({ getParentRoute: () => workspaceRoute, path: '$', component: ServerHome })

const dmsRoute = createRoute({ getParentRoute: () => workspaceRoute, path: '/channels/dms' })
const dmsIndexRoute = createRoute({ getParentRoute: () => dmsRoute, path: '/', component: DmHome })
const dmRoute = createRoute({
  getParentRoute: () => dmsRoute,
  path: '$dmId',
  validateSearch: messageSearch,
  loader: ({ context, params }) => void context.warmDm(params.dmId),
  component: ChannelScreen,
})

const serverRoute = createRoute({
  getParentRoute: () => workspaceRoute,
  path: '/channels/$sid',
  loader: ({ context, params }) => void context.warmServer(params.sid),
})
const serverIndexRoute = createRoute({ getParentRoute: () => serverRoute, path: '/', component: ServerHome })
const serverCardsRoute = createRoute({
  getParentRoute: () => serverRoute,
  path: 'cards',
  loader({ context, params }) {
    void ServerCards.preload()
    void context.warmCards(params.sid)
  },
  component: ServerCardsScreen,
})
const serverChangesRoute = createRoute({
  getParentRoute: () => serverRoute,
  path: 'changes',
  validateSearch: changeSearch.extend({ fromHealth: changeSearch.shape.fromHealth.transform(from => from ?? false) }),
  search: { middlewares: [stripSearchParams({ fromHealth: false })] },
  loader({ context, params }) {
    void ServerChanges.preload()
    void context.warmChanges(params.sid)
  },
  component: ServerChangesScreen,
})
const serverHealthRoute = createRoute({
  getParentRoute: () => serverRoute,
  path: 'health',
  loader({ context, params }) {
    void ServerHealth.preload()
    void context.warmHealth(params.sid)
  },
  component: ServerHealthScreen,
})
const channelRoute = createRoute({
  getParentRoute: () => serverRoute,
  path: '$cid',
  validateSearch: channelSearch.extend({ tab: channelTab.default('overview').catch('overview') }),
  search: { middlewares: [stripSearchParams({ tab: 'overview' })] },
  loader: ({ context, params }) => void context.warmChannel(params.sid, params.cid),
  component: ChannelScreen,
})

const inviteRoute = createRoute({ getParentRoute: () => root, path: '/invite/$code', component: JoinInvite })
const joinRoute = createRoute({ getParentRoute: () => root, path: '/join/$serverId', component: JoinPublic })
const serversRoute = createRoute({ getParentRoute: () => root, path: '/servers', component: FindServers })
const botRoute = createRoute({ getParentRoute: () => root, path: '/bot/$code', component: AddBot })
const devRoute = createRoute({ getParentRoute: () => root, path: '/dev', component: DevWindow })
const opsRoute = createRoute({ getParentRoute: () => root, path: '/ops', component: OpsConsole })
const opsIndexRoute = createRoute({ getParentRoute: () => opsRoute, path: '/' })
const opsSectionRoute = createRoute({ getParentRoute: () => opsRoute, path: '$section' })
const moduleThreadRoute = createRoute({
  getParentRoute: () => root,
  path: '/modules/threads/$id',
  component: ModuleThread,
})
const moduleBoardRoute = createRoute({
  getParentRoute: () => root,
  path: '/modules/projects/$id/board',
  component: ModuleBoard,
})
const directProjectRoute = createRoute({ getParentRoute: () => root, path: '/projects/$id', component: DirectProject })

export const routeTree = root.addChildren({
  workspaceRoute: workspaceRoute.addChildren({
    indexRoute,
    dmsRoute: dmsRoute.addChildren({ dmsIndexRoute, dmRoute }),
    serverRoute: serverRoute.addChildren({
      serverIndexRoute,
      serverCardsRoute,
      serverChangesRoute,
      serverHealthRoute,
      channelRoute,
    }),
    fallbackRoute,
  }),
  inviteRoute,
  joinRoute,
  serversRoute,
  botRoute,
  devRoute,
  opsRoute: opsRoute.addChildren({ opsIndexRoute, opsSectionRoute }),
  moduleThreadRoute,
  moduleBoardRoute,
  directProjectRoute,
})
