import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { filledText } from '../fields.ts'
import { offeredAs } from '../offered.ts'

const Found = z.object({
  text: z
    .string()
    .describe('The top results as a list: each with a title, its address and a line or two from the page'),
})

const Page = z.object({
  text: z
    .string()
    .describe(
      'The page as Markdown, or the text of a PDF, JSON or text file. A long page comes in parts: read on with `offset`',
    ),
  next: z.number().min(0).optional().describe('Pass it as `offset` to read on. Absent when this is the end'),
})

const reading = {
  effect: 'read',
  errors: {
    UNREACHABLE: { status: 502, message: 'The web didn’t answer. The words say why; try another page or search' },
  },
  capability: 'web.use',
} as const

export const web = defineContract({
  name: 'web',
  description: 'The web: search it, and read a page by its address.',
  data: { Found, Page },
  commands: {
    search: {
      ...offeredAs('Searched the web', 'Searching the web'),
      ...reading,
      description:
        'Search the web. Answers the top results as text, each with a title, its address and a line or two from the page. Read one in full with `web.fetch`.',
      input: z.object({
        query: filledText(400).describe('What to look for, as you’d type it into a search engine'),
        limit: z.number().min(1).max(10).default(8).describe('How many results'),
      }),
      output: Found,
      example: { query: 'how do projects bind a pull request to a chat' },
    },
    fetch: {
      ...offeredAs('Read a web page', 'Reading a web page'),
      ...reading,
      description:
        'Read a web page, or a PDF, JSON or text file, by its full http(s) address, as Markdown. A long page comes in parts: read on with the `offset` the answer gives. For a file to keep or work on in the sandbox, use curl there instead.',
      input: z.object({
        url: filledText(2000).describe('The full http(s) address'),
        offset: z
          .number()
          .min(0)
          .default(0)
          .describe('Where to read on from in a long page, as the previous answer says'),
      }),
      output: Page,
      example: { url: 'https://developer.mozilla.org/docs/Web/HTTP' },
    },
  },
  events: {},
})
