import { writeFileSync } from 'node:fs'
import { renderToStaticMarkup } from 'react-dom/server'

type Drawing = Readonly<Record<'regular' | 'bold' | 'fill', string>>

/** Icon name = glyph of the set. */
const TABLE = `
search=MagnifyingGlass zoomIn=MagnifyingGlassPlus zoomOut=MagnifyingGlassMinus
pin=PushPin heart=Heart flag=Flag tag=Tag ticket=Ticket key=Key lock=Lock bell=Bell bellOff=BellSlash
members=Users person=User personEdit=UserPlus invite=UserPlus bot=Robot hand=Hand ear=Ear brain=Brain
more=DotsThree grip=DotsSixVertical
send=PaperPlaneRight reply=ArrowBendUpLeft forward=ArrowBendUpRight share=Export external=ArrowSquareOut
back=CaretLeft undo=ArrowUUpLeft rotate=ArrowClockwise
arrowRight=ArrowRight arrowDown=ArrowDown arrowLeft=ArrowLeft arrowUp=ArrowUp arrowUpRight=ArrowUpRight
chevron=CaretRight chevronDown=CaretDown chevronUpDown=CaretUpDown
close=X plus=Plus minus=Minus check=Check checkCircle=CheckCircle xCircle=XCircle circle=Circle
circleDot=RadioButton circleDashed=CircleDashed ban=Prohibit
alert=WarningCircle warning=Warning shieldWarning=ShieldWarning help=Question idea=Lightbulb
verified=SealCheck shield=Shield
settings=Gear filter=Funnel sidebar=Sidebar grid=SquaresFour list=List kanban=Kanban app=AppWindow
monitor=Monitor pictureInPicture=PictureInPicture
microphone=Microphone microphoneOff=MicrophoneSlash headphones=Headphones headphonesOff=Headphones
camera=VideoCamera cameraOff=VideoCameraSlash screenShare=Screencast phone=Phone hangUp=PhoneDisconnect
speaker=SpeakerHigh signalLow=CellSignalLow signalMedium=CellSignalMedium signalHigh=CellSignalHigh
offline=WifiSlash
hash=Hash mention=At emoji=Smiley gif=Gif message=Chat messageMore=ChatDots thread=Chats inbox=Tray
compose=NotePencil edit=PencilSimple notes=Notepad checklist=ListChecks attach=Paperclip link=Link
file=File fileText=FileText fileCode=FileCode files=Files folder=Folder folderOpen=FolderOpen
folderAdd=FolderPlus folderRemove=FolderMinus archive=Archive unarchive=BoxArrowUp download=DownloadSimple
upload=UploadSimple copy=Copy duplicate=CopySimple image=Image book=Book library=Books
pullRequest=GitPullRequest merge=GitMerge branch=GitBranch commit=GitCommit repository=BookBookmark
deploy=RocketLaunch bug=Bug database=Database server=HardDrives terminal=Terminal cpu=Cpu log=Scroll
route=Path flow=FlowArrow tool=Wrench plug=Plug puzzle=PuzzlePiece flask=Flask gauge=Gauge activity=Pulse inspect=Binoculars
model=Cube spend=Coins wallet=Wallet palette=Palette globe=Globe calendar=Calendar schedule=CalendarCheck
clock=Clock history=ClockCounterClockwise stop=Stop pause=Pause play=Play eye=Eye eyeOff=EyeSlash
cloudOff=CloudSlash spinner=CircleNotch
bold=TextB italic=TextItalic strikethrough=TextStrikethrough keyboard=Keyboard
`

/** What a server, channel or project can be marked with. */
const MARKS = `
folder=Folder folder-kanban=Kanban briefcase=Briefcase code=Code terminal=Terminal database=Database server=HardDrives
cloud=Cloud git-branch=GitBranch bug=Bug wrench=Wrench hammer=Hammer flask-conical=Flask atom=Atom cpu=Cpu bot=Robot
sparkles=MagicWand brain=Brain rocket=Rocket zap=Lightning flame=Fire target=Target trophy=Trophy flag=Flag star=Star
heart=Heart lightbulb=Lightbulb puzzle=PuzzlePiece box=Cube package=Package layers=Stack layout-dashboard=SquaresFour
chart-bar=ChartBar chart-line=ChartLine chart-pie=ChartPie trending-up=TrendUp calculator=Calculator
dollar-sign=CurrencyDollar wallet=Wallet credit-card=CreditCard shopping-cart=ShoppingCart store=Storefront
receipt=Receipt scale=Scales landmark=Bank building-2=Buildings house=House map-pin=MapPin globe=Globe compass=Compass
map=MapTrifold plane=Airplane car=Car bike=Bicycle mountain=Mountains tree-pine=TreeEvergreen leaf=Leaf
flower-2=Flower sun=Sun moon=Moon snowflake=Snowflake umbrella=Umbrella message-circle=ChatCircle
messages-square=Chats megaphone=Megaphone bell=Bell mail=Envelope inbox=Tray send=PaperPlaneTilt phone=Phone
video=VideoCamera mic=Microphone headphones=Headphones music=MusicNote radio=Radio camera=Camera image=Image
film=FilmStrip palette=Palette pen-tool=PenNib brush=PaintBrush pencil=PencilSimple presentation=Presentation
book-open=BookOpen book=Book library=Books notebook-pen=Notebook file-text=FileText clipboard-list=ClipboardText
list-checks=ListChecks square-check=CheckSquare calendar=Calendar clock=Clock timer=Timer hourglass=Hourglass
graduation-cap=GraduationCap school=Student users=Users user=User smile=Smiley party-popper=Confetti gift=Gift
cake=Cake coffee=Coffee pizza=Pizza utensils=ForkKnife wine=Wine gamepad-2=GameController dices=DiceFive ghost=Ghost
skull=Skull cat=Cat dog=Dog bird=Bird fish=Fish rabbit=Rabbit paw-print=PawPrint dumbbell=Barbell activity=Pulse
heart-pulse=Heartbeat stethoscope=Stethoscope pill=Pill shield=Shield lock=Lock key=Key eye=Eye search=MagnifyingGlass
anchor=Anchor ship=Boat tent=Tent crown=Crown gem=SketchLogo infinity=Infinity hash=Hash at-sign=At tag=Tag
bookmark=BookmarkSimple archive=Archive trash-2=Trash recycle=Recycle battery=BatteryFull plug=Plug wifi=WifiHigh
satellite=Broadcast orbit=Planet telescope=Binoculars microscope=Microscope dna=Dna earth=GlobeHemisphereWest
shapes=Shapes circle=Circle square=Square triangle=Triangle hexagon=Hexagon
`

/** What the set lacks is drawn from what it has. */
const REDRAWN: Readonly<Record<string, (drawing: Drawing) => Drawing>> = {
  headphonesOff: drawing => inAllWeights(weight => drawing[weight] + STRIKE[weight]),
  personEdit: drawing => inAllWeights(weight => drawing[weight].replace(PLUS, PENCIL)),
}

/** The bar of the set's other struck glyphs. In a filled ear cup it runs the other way round, which cuts it out. */
const STRIKE: Drawing = {
  regular: 'M53.92,34.62A8,8,0,1,0,42.08,45.38l160,176a8,8,0,1,0,11.84-10.76Z',
  bold: 'M56.88,31.93A12,12,0,1,0,39.12,48.07l160,176a12,12,0,0,0,17.76-16.14Z',
  fill: 'M42.08,45.38A8,8,0,1,1,53.92,34.62L168,160.1v23.8ZM168,160.1v23.8l34.08,37.48a8,8,0,1,0,11.84-10.76Z',
}

/** The first shape of an invited person; the next one is placed from where it started. */
const PLUS = /^M256,136[^Z]*Z/
const PENCIL = 'M192,168l5-22,36-36a12,12,0,0,1,17,17l-36,36ZM256,136'

const inAllWeights = (draw: (weight: keyof Drawing) => string): Drawing => ({
  regular: draw('regular'),
  bold: draw('bold'),
  fill: draw('fill'),
})

async function drawingOf(glyph: string): Promise<Drawing> {
  const file = new URL(`../node_modules/@phosphor-icons/react/dist/defs/${glyph}.es.js`, import.meta.url)
  const { default: drawings } = await import(file.href)
  return inAllWeights(weight => {
    const paths = renderToStaticMarkup(drawings.get(weight)).matchAll(/ d="([^"]+)"/g)
    return Array.from(paths, path => path[1]).join('')
  })
}

const pairsOf = (table: string) =>
  table
    .trim()
    .split(/\s+/)
    .map(pair => pair.split('=') as [name: string, glyph: string])

const write = (path: string, text: string) =>
  writeFileSync(
    new URL(path, import.meta.url),
    `/** Generated by tools/icons.ts: edit its table, not this. */\n${text}\n`,
  )

const icons = pairsOf(TABLE).map(async ([name, glyph]) => {
  const drawing = await drawingOf(glyph)
  return [name, REDRAWN[name]?.(drawing) ?? drawing] as const
})
const drawings = await Promise.all(icons)
const writeIcons = (path: string, name: string, pick: (drawing: Drawing) => unknown) => {
  const picked = Object.fromEntries(drawings.map(([icon, drawing]) => [icon, pick(drawing)]))
  write(path, `export const ${name} = ${JSON.stringify(picked, null, 2)}`)
}
writeIcons('../src/design/icons/glyphs.ts', 'glyphs', ({ regular }) => regular)
writeIcons('../src/design/icons/heavy-glyphs.ts', 'heavyGlyphs', ({ bold, fill }) => ({ bold, fill }))

/** What is an icon already isn't stored twice. */
const iconOf = new Map(pairsOf(TABLE).flatMap(([name, glyph]) => (REDRAWN[name] ? [] : [[glyph, name]])))
const marks = pairsOf(MARKS).map(async ([name, glyph]) => {
  const icon = iconOf.get(glyph)
  return `'${name}': ${icon ? `glyphs.${icon}` : `'${(await drawingOf(glyph)).regular}'`},`
})
write(
  '../src/places/marks/mark-glyphs.ts',
  `import { glyphs } from '#design/icons/glyphs.ts'

export const markGlyphs = {
${(await Promise.all(marks)).join('\n')}
}`,
)
