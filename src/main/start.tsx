import '#design/sheets.css'
import './root.css'
import { rendererStart } from '#src/shell/renderer-start.tsx'

rendererStart()
