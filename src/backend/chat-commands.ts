/** The most characters that the composer takes, the name of an addressed bot included. */
export const COMPOSER_MAX_CHARS = 16_000

/** `/bot`, and what the bot should do. */
export const BOT_COMMAND = /^\/bot(?:\s+([^]*))?$/i
export const CATCH_UP_COMMAND = /^\/catch\s?up\s*$/i
/** `/brief`, alone or with what to do about it. */
export const BRIEF_COMMAND = /^\/brief(?:\s+(refresh|reset|off|on))?\s*$/i
/** Such as `/agent:run`, which is for the backend and nothing that the client does. */
export const NAMESPACED_COMMAND = /^\s*\/[a-z\d-]+:[a-z\d-]+(?:\s|$)/
