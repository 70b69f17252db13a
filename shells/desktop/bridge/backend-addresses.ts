/** Settings of the build, which the main process and the pages share. Neither address ends in a slash. */
export const PRODUCTION_BACKEND: string = import.meta.env.VITE_PRODUCTION_BACKEND ?? 'https://harborloom.example'
export const DEV_BACKEND: string = import.meta.env.VITE_DEV_BACKEND ?? 'http://127.0.0.1:9420'
