import { outsidePageRoutes } from './actors/outside-pages.ts'
import { runPlays } from './actors/plays.ts'
import { certificate } from './certificate.ts'
import { accountRoutes } from './endpoints/account.ts'
import { authRoutes } from './endpoints/auth.ts'
import { bootstrapRoutes } from './endpoints/bootstrap.ts'
import { fileRoutes } from './endpoints/files.ts'
import { flagRoutes } from './endpoints/flags.ts'
import { gitHubRoutes } from './endpoints/github-app.ts'
import { infrastructureRoutes } from './endpoints/infrastructure-files.ts'
import { infrastructureTurnRoutes } from './endpoints/infrastructure-turn.ts'
import { inviteRoutes } from './endpoints/invite.ts'
import { passwordResetRoutes } from './endpoints/password-reset.ts'
import { projectRoutes } from './endpoints/projects.ts'
import { providerRoutes } from './endpoints/provider-page.ts'
import { releaseRoutes } from './endpoints/releases.ts'
import { sessionRoutes } from './endpoints/sessions.ts'
import { telemetryRoutes } from './endpoints/telemetry.ts'
import { triggerWebhookRoutes } from './endpoints/trigger-webhook.ts'
import { uploadRoutes } from './endpoints/uploads.ts'
import { webPageRoutes } from './endpoints/web-pages.ts'
import { modules } from './modules/all.ts'
import { logDeed } from './modules/deeds.ts'
import type { Mail } from './people/codes.ts'
import { personOf } from './people/sessions.ts'
import { stay, sweepPresence } from './places/presence.ts'
import { shownNews } from './places/shown-news.ts'
import { mayFollow } from './places/stream-access.ts'
import { changesOf } from './server/change.ts'
import { answerCommands, callerOf, commandsOf } from './server/commands.ts'
import { openDoors } from './server/doors.ts'
import { json, notAllowed, signInFirst, type Ask, type Routes } from './server/endpoint.ts'
import { createFaults, Fault } from './server/faults.ts'
import { pageRoutes } from './server/pages.ts'
import { serve } from './server/serve.ts'
import { makeSigningKey } from './server/signing.ts'
import { answerSockets } from './server/sockets.ts'
import { openStore } from './server/store.ts'
import { followStreams } from './server/streams.ts'
import { liveDocuments } from './sockets/docs.ts'
import { followRelay } from './sockets/follow.ts'
import { presenceRooms } from './sockets/presence.ts'
import { voiceServer } from './voice/voice-server.ts'

type Options = {
  /** Keeps all data. Uploaded files lie in a folder beside it. */
  readonly file: string
  /** 0 lets the system choose. */
  readonly port?: number
  readonly webPort?: number
  /** The built pages. */
  readonly pages?: string
  /** What the update checks find: `renderer/<channel>.json`, `renderer/blobs/…` and the like. */
  readonly releases?: string
  /** How long the pauses of plays last, compared with real ones. */
  readonly pace?: number
  /** There is no mail here: whoever starts the backend gets what it would have sent. */
  readonly onMail?: (mail: Mail) => void
}

export type Backend = Awaited<ReturnType<typeof startBackend>>

export async function startBackend(options: Options) {
  const { file, port = 0, webPort = 0, pages = 'dist/renderer', releases = '.local/releases' } = options
  const { pace, onMail = () => {} } = options
  // The doors come first: a second backend finds them taken before it touches the data of the first.
  const doors = await openDoors(await certificate(), port, webPort)
  const store = openStore(file)
  const change = changesOf(store)
  change(makeSigningKey)
  const run = commandsOf(modules, change, logDeed)
  const call = callerOf(run)
  const faults = createFaults()

  const who = (token: string | undefined) => personOf(store, token)
  const person = ({ token }: Ask) => {
    const userId = who(token)
    if (!userId) throw signInFirst()
    return userId
  }

  const calls = voiceServer({ store, call, change, person })
  const routes: Routes = {
    'POST /orpc/*': answerCommands(run, who),
    'GET /streams/*': followStreams(store, {
      personOf: who,
      mayFollow: (...stream) => mayFollow(store, ...stream),
      shown: (...item) => shownNews(store, ...item),
      onWait: userId => stay(store, change, userId),
    }),
    ...bootstrapRoutes(store, call, person),
    ...authRoutes(store, change, onMail),
    ...accountRoutes(store, change, person, onMail),
    ...passwordResetRoutes(store, change, person),
    ...providerRoutes(store, change),
    ...uploadRoutes(`${file}-uploads`, change, store, person),
    ...fileRoutes(change, store),
    ...infrastructureRoutes(store, person),
    ...infrastructureTurnRoutes(change, person),
    ...inviteRoutes(change),
    ...sessionRoutes(store, change, person),
    ...projectRoutes({ store, call, change, person }),
    ...gitHubRoutes(store, change, person),
    ...triggerWebhookRoutes(change),
    ...telemetryRoutes,
    ...flagRoutes,
    ...webPageRoutes(store),
    ...calls.routes,
    ...outsidePageRoutes(store, change),
    ...releaseRoutes(releases),
    ...pageRoutes(pages),
    async 'POST /_test/fault'(ask) {
      if (ask.headers.origin) throw notAllowed() // it comes from a page, which may be anybody's
      faults.add(Fault.parse(await ask.json()))
      return json(null)
    },
  }
  const documents = liveDocuments(store, change)
  const conversations = {
    '/presence/': presenceRooms(store),
    '/follow/': followRelay(store),
    '/docs/': documents.begin,
  }
  doors.serve({ handle: serve(routes, faults), upgrade: answerSockets(store, conversations, who, faults) })
  const stopSweeping = sweepPresence(change)
  const stopPlays = runPlays(store, change, pace)

  return {
    url: doors.url,
    webUrl: doors.webUrl,
    call,
    change,
    fault: faults.add,
    async stop() {
      stopSweeping()
      stopPlays()
      await doors.stop()
      await calls.stop()
      documents.stop()
      store.close()
    },
  }
}
