const ID = '([^:]+)'

/** Streams with their topics. The first stream that a whole topic fits carries it, so the order matters. */
const USER = topics(
  `members:${ID}:${oneOf('projects usage inbox reads directChats servers bots computers screens instructions skills')}`,
  `${oneOf('accounts billing discord push')}:${ID}`,
)
const SERVER = topics(
  `servers:${ID}(?::${oneOf('members channels emoji')})?`,
  `voice:server:${ID}`,
  `places:server:${ID}:${oneOf(
    'policies changes infrastructure files scratchpad usage models memory environments bindings asks triggers',
    'pullRequests health approvals botDecisions',
  )}`,
  `scopes:server:${ID}:${oneOf('capabilities project-templates')}`,
)
const PROJECT = topics(
  `projects:${ID}(?::${oneOf('threads cards usage outputs')})?`,
  `places:${ID}:${oneOf(
    'approvals asks bindings environments backgroundMessages memory models mirror triggers pullRequests changes',
    'health policies infrastructure files scratchpad usage botDecisions',
  )}`,
)
const ENTITY = topics(
  `${oneOf(
    'threads asks reviews backgroundMessages direct-chats botChats connectors changes triggers pull-requests',
    'instructions skill moderation',
  )}:${ID}`,
  'ops:global',
  `bots:${ID}(?::${oneOf('templates invites')})?`,
  'presence:[^]+',
  `voice:dm:${ID}`,
  `places:${oneOf('channel dm')}:${ID}:${oneOf('messages pins')}`,
  `servers:${ID}:${oneOf('bans invites audit')}`,
  `billing:server:${ID}`,
)

/** Kinds of places, which stand where a project's id could. */
const NO_PROJECTS = new Set(['server', 'channel', 'dm'])

/** The path of the stream that carries a topic. A topic without one can't be followed. */
export function streamScopeForTopic(topic: string): string | undefined {
  const user = idIn(topic, USER)
  if (user) return path('user', user)
  const server = idIn(topic, SERVER)
  if (server) return path('server', server)
  const place = idIn(topic, PROJECT)
  if (place && !NO_PROJECTS.has(place)) {
    // A place inside a project is named `<project>/<part>`.
    const [project] = place.split('/', 1)
    return project ? path('project', project) : undefined
  }
  return ENTITY.test(topic) ? path('entity', topic) : undefined
}

const path = (kind: string, id: string) => `/streams/${kind}/${encodeURIComponent(id)}`

const idIn = (topic: string, forms: RegExp) => forms.exec(topic)?.slice(1).find(Boolean)

function topics(...forms: string[]): RegExp {
  return new RegExp(`^(?:${forms.join('|')})$`)
}

function oneOf(...words: string[]): string {
  return `(?:${words.join(' ').replaceAll(' ', '|')})`
}
