const WORKSPACE = '/workspace/'

/** Where a stored file lies on the bot's computer. */
export const workspacePath = (name: string): string => (name.startsWith(WORKSPACE) ? name : WORKSPACE + name)

export const workspaceRelativePath = (path: string): string => path.slice(WORKSPACE.length)

/** Whether a typed path stays in the workspace. */
export const isWorkspacePath = (path: string): boolean => path.startsWith(WORKSPACE) && !path.split('/').includes('..')
