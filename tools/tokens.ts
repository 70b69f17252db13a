import { writeFileSync } from 'node:fs'
import { pageSheet } from '../marrowind/tokens/page-sheet.ts'
import { tokenSheet } from '../marrowind/tokens/token-sheet.ts'

const folder = new URL('../marrowind/tokens/generated/', import.meta.url)

writeFileSync(new URL('tokens.css', folder), tokenSheet())
writeFileSync(new URL('page.css', folder), pageSheet())
