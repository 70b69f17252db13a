/** Of a repository, by its full name. */
export const githubPage = (fullName: string): string => `https://github.com/${fullName}`
