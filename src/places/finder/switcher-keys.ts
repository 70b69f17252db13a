/** They open the quick switcher, and close it. */
export const SWITCHER_KEYS = 'ctrl+k cmd+k'
