import '#design/sheets.css'
import { rendererStart } from '#src/shell/renderer-start.tsx'

rendererStart()
