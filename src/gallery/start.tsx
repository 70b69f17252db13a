import '#design/sheets.css'
import { createRoot } from 'react-dom/client'
import { Gallery } from './gallery.tsx'

const host = document.getElementById('root')
if (host) createRoot(host).render(<Gallery />)
