import type { markGlyphs } from './mark-glyphs.ts'

export type MarkIconKey = keyof typeof markGlyphs

type MarkIconTexts = {
  /** Where the key itself doesn't tell it. */
  readonly label?: string
  /** Further words that find it. */
  readonly words: string
}

export const isMarkIconKey = (key: unknown): key is MarkIconKey =>
  typeof key === 'string' && Object.hasOwn(markIcons, key)

/** What a place can be marked with, in the order of the picker. */
export const markIcons: Readonly<Record<MarkIconKey, MarkIconTexts>> = {
  folder: { words: 'files directory' },
  'folder-kanban': { label: 'Kanban', words: 'project board' },
  briefcase: { words: 'work job business' },
  code: { words: 'dev programming brackets' },
  terminal: { words: 'shell console command' },
  database: { words: 'data storage sql' },
  server: { words: 'backend host infra' },
  cloud: { words: 'weather hosting sky' },
  'git-branch': { words: 'github source version' },
  bug: { words: 'issue error insect' },
  wrench: { words: 'tool fix settings' },
  hammer: { words: 'build tool make' },
  'flask-conical': { label: 'Flask', words: 'lab science experiment' },
  atom: { words: 'science physics react' },
  cpu: { label: 'Chip', words: 'chip hardware processor' },
  bot: { label: 'Robot', words: 'robot ai assistant' },
  sparkles: { label: 'Magic wand', words: 'magic ai new shine wand' },
  brain: { words: 'mind think ai' },
  rocket: { words: 'launch ship fast' },
  zap: { label: 'Lightning', words: 'lightning bolt fast power' },
  flame: { words: 'fire hot trending' },
  target: { words: 'goal aim focus' },
  trophy: { words: 'win award prize' },
  flag: { words: 'goal milestone country' },
  star: { words: 'favorite important' },
  heart: { words: 'love like' },
  lightbulb: { words: 'idea think' },
  puzzle: { words: 'piece plugin game' },
  box: { label: 'Cube', words: 'package product cube' },
  package: { words: 'box ship delivery' },
  layers: { words: 'stack design layout' },
  'layout-dashboard': { label: 'Grid', words: 'dashboard panels admin grid' },
  'chart-bar': { label: 'Bar chart', words: 'analytics stats graph' },
  'chart-line': { label: 'Line chart', words: 'growth trend analytics' },
  'chart-pie': { label: 'Pie chart', words: 'analytics share' },
  'trending-up': { words: 'growth stocks' },
  calculator: { words: 'math finance numbers' },
  'dollar-sign': { label: 'Dollar', words: 'money finance price' },
  wallet: { words: 'money pay finance' },
  'credit-card': { words: 'payment billing' },
  'shopping-cart': { words: 'store commerce buy' },
  store: { words: 'shop market' },
  receipt: { words: 'invoice bill' },
  scale: { label: 'Scales', words: 'legal balance law scales' },
  landmark: { label: 'Bank', words: 'bank government building' },
  'building-2': { label: 'Buildings', words: 'office company city buildings' },
  house: { words: 'home' },
  'map-pin': { words: 'location place' },
  globe: { words: 'world web internet' },
  compass: { words: 'explore navigate direction' },
  map: { words: 'travel route' },
  plane: { words: 'travel flight trip' },
  car: { words: 'drive vehicle' },
  bike: { words: 'cycle ride' },
  mountain: { words: 'outdoors hike' },
  'tree-pine': { label: 'Pine tree', words: 'nature forest' },
  leaf: { words: 'nature plant green' },
  'flower-2': { words: 'garden nature' },
  sun: { words: 'day weather bright' },
  moon: { words: 'night dark sleep' },
  snowflake: { words: 'winter cold' },
  umbrella: { words: 'rain weather' },
  'message-circle': { label: 'Chat bubble', words: 'chat talk bubble' },
  'messages-square': { label: 'Chats', words: 'chat threads conversation chats' },
  megaphone: { words: 'announce marketing' },
  bell: { words: 'notification alert' },
  mail: { words: 'email inbox letter' },
  inbox: { words: 'mail tray' },
  send: { words: 'paper plane message' },
  phone: { words: 'call' },
  video: { words: 'camera call film' },
  mic: { label: 'Microphone', words: 'voice audio podcast microphone' },
  headphones: { words: 'music audio listen' },
  music: { words: 'song note' },
  radio: { words: 'broadcast' },
  camera: { words: 'photo picture' },
  image: { words: 'picture photo' },
  film: { words: 'movie video' },
  palette: { words: 'art design color paint' },
  'pen-tool': { label: 'Pen nib', words: 'design vector nib' },
  brush: { label: 'Paintbrush', words: 'paint art paintbrush' },
  pencil: { words: 'edit write draw' },
  presentation: { words: 'slides deck talk' },
  'book-open': { words: 'read docs learn' },
  book: { words: 'read library' },
  library: { label: 'Books', words: 'books shelf' },
  'notebook-pen': { label: 'Notebook', words: 'notes journal write' },
  'file-text': { label: 'Document', words: 'document doc page' },
  'clipboard-list': { label: 'Clipboard', words: 'tasks todo checklist' },
  'list-checks': { label: 'Checklist', words: 'todo tasks done checklist' },
  'square-check': { label: 'Checkbox', words: 'done task check checkbox' },
  calendar: { words: 'date schedule event' },
  clock: { words: 'time hour' },
  timer: { words: 'stopwatch time' },
  hourglass: { words: 'wait time' },
  'graduation-cap': { words: 'school learn education' },
  school: { label: 'Student', words: 'education class student' },
  users: { words: 'people team group' },
  user: { words: 'person profile' },
  smile: { label: 'Smiley', words: 'happy face emoji smiley' },
  'party-popper': { label: 'Confetti', words: 'celebrate party confetti' },
  gift: { words: 'present birthday' },
  cake: { words: 'birthday party' },
  coffee: { words: 'cafe drink break' },
  pizza: { words: 'food' },
  utensils: { label: 'Fork and knife', words: 'food eat restaurant fork knife' },
  wine: { words: 'drink' },
  'gamepad-2': { label: 'Game controller', words: 'games play controller' },
  dices: { label: 'Dice', words: 'games dice luck' },
  ghost: { words: 'spooky' },
  skull: { words: 'danger' },
  cat: { words: 'pet animal' },
  dog: { words: 'pet animal' },
  bird: { words: 'animal' },
  fish: { words: 'animal sea' },
  rabbit: { words: 'animal bunny' },
  'paw-print': { words: 'pet animal' },
  dumbbell: { label: 'Barbell', words: 'fitness gym workout barbell' },
  activity: { label: 'Pulse', words: 'health pulse' },
  'heart-pulse': { label: 'Heartbeat', words: 'health medical heartbeat' },
  stethoscope: { words: 'medical doctor' },
  pill: { words: 'medicine' },
  shield: { words: 'security safe protect' },
  lock: { words: 'private secure' },
  key: { words: 'password access' },
  eye: { words: 'watch view' },
  search: { words: 'find look' },
  anchor: { words: 'boat sea' },
  ship: { label: 'Boat', words: 'boat sea' },
  tent: { words: 'camp outdoors' },
  crown: { words: 'king royal vip' },
  gem: { words: 'diamond jewel' },
  infinity: { words: 'loop forever' },
  hash: { words: 'channel number tag' },
  'at-sign': { words: 'mention email' },
  tag: { words: 'label price' },
  bookmark: { words: 'save' },
  archive: { words: 'box storage' },
  'trash-2': { words: 'delete bin' },
  recycle: { words: 'eco green' },
  battery: { words: 'power charge' },
  plug: { words: 'power connect' },
  wifi: { words: 'network internet' },
  satellite: { label: 'Broadcast', words: 'space signal broadcast' },
  orbit: { label: 'Planet', words: 'space planet' },
  telescope: { label: 'Binoculars', words: 'space stars explore binoculars' },
  microscope: { words: 'science lab' },
  dna: { words: 'science biology' },
  earth: { words: 'planet world' },
  shapes: { words: 'design forms' },
  circle: { words: 'shape dot' },
  square: { words: 'shape box' },
  triangle: { words: 'shape' },
  hexagon: { words: 'shape' },
}

export const markIconKeys = Object.keys(markIcons) as readonly MarkIconKey[]

/** Such as "Map pin" for `map-pin`. */
export function iconLabel(key: MarkIconKey): string {
  const words = key.replace(/-\d+$/, '').replaceAll('-', ' ')
  return markIcons[key].label ?? words.charAt(0).toUpperCase() + words.slice(1)
}

/** The icons that a typed text finds, best first. All its words must fit. */
export function searchIcons(query: string): readonly MarkIconKey[] {
  const words = query.toLowerCase().split(/\s+/).filter(Boolean)
  const [first] = words
  if (first === undefined) return markIconKeys
  return markIconKeys
    .filter(key => words.every(word => isFound(key, word)))
    .sort((a, b) => distance(a, first) - distance(b, first))
}

const isFound = (key: MarkIconKey, word: string) =>
  key.includes(word) || markIcons[key].words.split(' ').some(text => text.startsWith(word))

function distance(key: MarkIconKey, word: string): number {
  if (key.startsWith(word)) return 0
  return key.split('-').some(part => part.startsWith(word)) ? 1 : 2
}
