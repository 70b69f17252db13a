/** They open the quick switcher, and close it. */
export const SWITCHER_KEYS = 'mod+k ctrl+k'
