// The fixed words of the project screens, so that one thing has one name everywhere.

/** The switch of a narrow window. */
export const workspacePaneWords = { list: 'Workspace pane', chat: 'Chat', project: 'Project' } as const

export const projectViewWords = {
  threads: 'Threads',
  board: 'Board',
  pullRequests: 'Pull requests',
  library: 'Library',
  outputs: 'Outputs',
  infrastructure: 'Infrastructure',
  scheduledTasks: 'Scheduled tasks',
  addView: 'Add a view',
} as const

export const projectSettingsWords = {
  title: 'Project settings',
  environment: 'Environment',
  advanced: 'Advanced',
  memory: 'Memory',
  usage: 'Usage',
  instructions: 'Project instructions',
  threadsModel: 'Threads model',
  instructionsChangedBy: 'Last changed by',
  paused: 'Project paused',
  pause: 'Pause',
  actionsSuffix: 'project actions',
  actions: (name: string) => `${name}, project actions`,
} as const

export const projectActionWords = {
  resume: 'Resume',
  restart: 'Restart',
  restarted: 'Coordinator restarted.',
  archive: 'Archive',
  deleteStart: 'Delete…',
  holdToDelete: 'Hold to delete project',
  serverSettings: 'Server settings',
  archivedProjects: 'Archived projects',
  bringBack: (name: string) => `Bring ${name} back`,
} as const

/** What screen readers call the links in a thread's row. */
export const projectLinkWords = {
  openThread: (title: string) => `Open thread ${title}`,
  openPullRequest: (label: string) => `Open pull request ${label} on GitHub`,
  pullRequestUnavailable: 'Pull request unavailable',
} as const

/** Marks the work of bots. */
export const aiWords = { label: 'AI' } as const

export const newProjectWords = {
  title: 'New project',
  nameLabel: 'Project name',
  namePlaceholder: 'My next project',
  goalLabel: 'Goal',
  goalPlaceholder: 'What do you want to work on?',
  create: 'Create project',
  creating: 'Creating…',
  addContext: 'Add context',
  githubRepository: 'GitHub repository',
  pickerTitle: 'Add a repository',
  select: (name: string) => `Select ${name}`,
  remove: (name: string) => `Remove ${name}`,
  linkAnother: 'Link another repository',
  linkFirst: 'Link a repository',
  link: 'Link repository',
  searchPlaceholder: 'Search repositories…',
} as const

/** The sidebar's menu that adds channels, and its empty lists. */
export const startChannelWords = {
  project: 'Start a project',
  text: 'Start a text channel',
  voice: 'Start a voice channel',
  new_text: 'New text channel',
  new_voice: 'New voice channel',
  none: { project: 'No projects yet.', text: 'No text channels yet.', voice: 'No voice channels yet.' },
} as const
