import { safeRecord, z } from '#core/zod.ts'
import type { PlaceRef } from '#src/navigation/place-ref.ts'

// What leaders and followers tell each other. It comes from other people's pages: a field that doesn't fit counts as
// absent, an entry that doesn't fit is left out.

const maybe = <Schema extends z.ZodType>(schema: Schema) => schema.optional().catch(undefined)
const text = maybe(z.string())
const number = (fallback: number) => z.number().catch(fallback)

/** Fields that are absent may otherwise overwrite known ones. */
const withoutAbsent = <Fields extends object>(fields: Fields): Fields =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as Fields

const listOf = <Schema extends z.ZodType>(schema: Schema) =>
  z
    .array(z.unknown())
    .catch([])
    .transform(items =>
      items.flatMap(item => {
        const { success, data } = schema.safeParse(item)
        return success ? [data] : []
      }),
    )

/** What somebody shares of where they are. */
export type FollowPlace = PlaceRef | { readonly kind: 'private' }

/** Dialogs that do nothing by opening, and that whoever follows fills with their own data. */
const SharedDialog = z.union([
  z.object({ kind: z.enum(['createCategory', 'newPost', 'forumTags', 'github']) }),
  z.object({
    kind: z.literal('createChannel'),
    category: z.string().exactOptional(),
    type: z.enum(['text', 'voice']).exactOptional(),
  }),
  z.object({
    kind: z.enum(['renameChannel', 'channelTopic', 'channelAccess', 'channelSlowMode', 'channelCategory']),
    channelId: z.string(),
  }),
  // What is made of a conversation, and the bot that somebody changes, are theirs alone.
  z.strictObject({ kind: z.literal('createProject') }),
  z.strictObject({ kind: z.literal('setupBot'), from: z.string() }),
])

/** What followers see of the open dialog; nothing of one that is the leader's own affair. */
export const sharedDialog = (dialog: unknown) => SharedDialog.safeParse(dialog).data ?? null

const FollowLayout = z
  .object({
    navigationOpen: maybe(z.boolean()),
    showMembers: maybe(z.boolean()),
    foldedCategories: maybe(z.array(z.string())),
    panelWidths: maybe(safeRecord(z.string(), z.number())),
    /** The channels whose pinned messages and threads are on show. */
    pinsFor: maybe(z.string().nullable()),
    threadsFor: maybe(z.string().nullable()),
    projectPanelOpen: maybe(z.boolean()),
    projectFocused: maybe(z.boolean()),
    dialog: maybe(SharedDialog.nullable()),
    openedItems: maybe(safeRecord(z.string(), z.string().nullable())),
    /** Of the leader's window, which followers don't take over. */
    viewportWidth: maybe(z.number()),
    viewportHeight: maybe(z.number()),
  })
  .transform(withoutAbsent)
  .catch({})
export type FollowLayout = Readonly<z.output<typeof FollowLayout>>

const FollowUiEntry = z
  .object({
    /** The kind of the component. */
    component: z.string(),
    label: text,
    /** What else an overlay is called: its name while it was closed, or the name of what opens it. */
    altLabel: text,
    section: text,
    row: text,
    key: z.enum(['open', 'value', 'checked', 'pressed', 'layout']),
    value: z.json(),
  })
  .transform(withoutAbsent)
/** One thing that a component holds. */
export type FollowUiEntry = Readonly<z.output<typeof FollowUiEntry>>

const FollowScroll = z
  .object({ target: z.string(), ratioY: number(0), ratioX: maybe(z.number()), anchor: text })
  .transform(withoutAbsent)
/** How far an area is scrolled, as shares of the way, and to which message or card. */
export type FollowScroll = Readonly<z.output<typeof FollowScroll>>

const leaderName = text
const step = text

export const ToFollower = z.discriminatedUnion('type', [
  z.object({ type: z.literal('follow.status'), live: z.boolean().catch(false), leaderName, step }),
  z.object({ type: z.literal('follow.private'), leaderName }),
  z.object({ type: z.literal('follow.ended'), reason: z.string().catch('') }),
  z.object({
    type: z.literal('follow.snapshot'),
    route: z.string().catch(''),
    layout: FollowLayout,
    ui: listOf(FollowUiEntry),
    scroll: listOf(FollowScroll),
    leaderName,
    step,
  }),
  z.object({ type: z.literal('follow.layout'), layout: FollowLayout }),
  z.object({ type: z.literal('follow.ui'), change: FollowUiEntry }),
  z.object({ type: z.literal('follow.scroll'), scroll: FollowScroll }),
  z.object({
    type: z.literal('follow.cursor'),
    id: z.string(),
    name: text,
    x: z.number(),
    y: z.number(),
    click: maybe(z.boolean()),
    bot: maybe(z.boolean()),
  }),
])
export type ToFollower = z.output<typeof ToFollower>
export type FollowSnapshot = Extract<ToFollower, { type: 'follow.snapshot' }>

export const ToLeader = z.discriminatedUnion('type', [
  z.object({ type: z.literal('follow.followers'), followers: listOf(z.object({ id: z.string(), name: z.string() })) }),
  z.object({ type: z.literal('follow.requestSnapshot') }),
])
