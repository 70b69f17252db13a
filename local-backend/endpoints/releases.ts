import type { Answer, Routes } from '../server/endpoint.ts'
import { fileOf } from '../server/files.ts'

/** Updates of the application and of its pages, as they lie in a folder. */
export const releaseRoutes = (folder: string): Routes => ({
  'GET /releases/*': ({ url }) => fileOf(folder, url.pathname.slice('/releases/'.length)),
  'GET /download': () => downloads,
  'GET /download/linux': () => downloads,
})

const downloads: Answer = {
  headers: { 'content-type': 'text/html; charset=utf-8' },
  body: '<!doctype html><title>Download harborloom</title><p>A local backend has no downloads. Build the application instead.',
}
