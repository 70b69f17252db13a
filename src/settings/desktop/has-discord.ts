/** Discord shows only applications that it knows, so a build without an id has nothing to switch. */
export const hasDiscord = Boolean(import.meta.env.VITE_DISCORD_CLIENT_ID)
