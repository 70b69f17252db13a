import { randomUUID } from 'node:crypto'
import { link, mkdir, readFile, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { SubjectAltNameEntry } from 'selfsigned'

export type Certificate = { readonly key: string; readonly cert: string }

/** This machine's own certificate for `localhost`: made once, then read. */
export async function certificate(): Promise<Certificate> {
  const pem = await readFile(FILE, 'utf8').catch(make)
  const end = pem.indexOf('-----BEGIN CERTIFICATE-----')
  return { key: pem.slice(0, end), cert: pem.slice(end) }
}

/** Processes that start together all get the certificate of the first one: a link never replaces a file. */
async function make(): Promise<string> {
  const { generate } = await import('selfsigned') // needed once in the life of a machine
  const made = await generate([{ name: 'commonName', value: 'localhost' }], {
    keySize: 2048,
    algorithm: 'sha256',
    notAfterDate: new Date(Date.now() + TEN_YEARS_MS),
    extensions: [{ name: 'subjectAltName', altNames: NAMES }],
  })
  const draft = join(FOLDER, `${randomUUID()}.pem`)
  await mkdir(FOLDER, { recursive: true })
  await writeFile(draft, `${made.private.trim()}\n${made.cert.trim()}\n`, { mode: 0o600 })
  await link(draft, FILE).catch(() => {})
  await rm(draft)
  return readFile(FILE, 'utf8')
}

const FOLDER = '.local'
const FILE = join(FOLDER, 'localhost.pem')
const NAMES: SubjectAltNameEntry[] = [
  { type: 2, value: 'localhost' },
  { type: 7, ip: '127.0.0.1' },
]
const TEN_YEARS_MS = 10 * 365 * 24 * 3600 * 1000
