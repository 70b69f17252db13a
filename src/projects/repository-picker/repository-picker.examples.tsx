import type { ReactNode } from 'react'
import { valueStore } from '#src/lib/value-store.ts'
import type { GitHubConnection, GitHubConnectionSnapshot } from './github-connection.ts'
import { GitHubConnectionDialog } from './github-connection-dialog.tsx'
import { RepositoryPickerDialog } from './repository-picker-dialog.tsx'
import { RepositoryPickerList } from './repository-picker-list.tsx'

const nothing: GitHubConnectionSnapshot = { phase: 'loading', repositories: [], error: '' }
export const readyGitHub: GitHubConnectionSnapshot = {
  ...nothing,
  phase: 'ready',
  organization: 'tide',
  generation: 'tide:2',
  managementURL: 'https://github.example.com/organizations/tide',
  repositories: ['tide/app', 'tide/charts'].map((fullName, id) => ({ id, fullName, private: id === 1, page: 1 })),
}

/** A connection that shows what it is told to. */
export function githubWith(snapshot: GitHubConnectionSnapshot) {
  const { get, set, subscribe } = valueStore(snapshot)
  const github: GitHubConnection = {
    getSnapshot: get,
    subscribe,
    refresh: async () => {},
    connect: async () => undefined,
  }
  return { github, show: set }
}

const list = (snapshot: GitHubConnectionSnapshot) => (
  <RepositoryPickerList github={githubWith(snapshot).github} alreadyAdded={['tide/charts']} onSelect={() => {}} />
)

export const examples: Readonly<Record<string, ReactNode>> = {
  ready: list(readyGitHub),
  loading: list(nothing),
  forbidden: list({ ...nothing, phase: 'forbidden' }),
  waiting: list({ ...nothing, phase: 'waiting', continueURL: 'https://github.example.com' }),
  disconnected: list({ ...nothing, phase: 'disconnected' }),
  error: list({ ...nothing, phase: 'error', error: 'It timed out.' }),
}

export const coveringExamples = {
  picker: (
    <RepositoryPickerDialog github={githubWith(readyGitHub).github} onSelect={async () => {}} onClose={() => {}} />
  ),
  connection: <GitHubConnectionDialog github={githubWith(readyGitHub).github} onClose={() => {}} />,
}
