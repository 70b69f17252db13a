import { contextBridge, ipcRenderer, type IpcRendererEvent } from 'electron'
import type { DesktopBridge } from './calls.ts'
import type { Host } from './host.ts'

// Runs in every window before its page. Only types come from elsewhere, so that it stays small.

const BACKEND = '--quorvex-backend-url='

const host: Host = {
  backend: process.argv.find(argument => argument.startsWith(BACKEND))?.slice(BACKEND.length),
  call: (path, input) => ipcRenderer.invoke('rpc', path, input),
  on(channel, listener) {
    const hear = (_event: IpcRendererEvent, name: string, value: unknown) => listener(name, value)
    ipcRenderer.on(channel, hear)
    return () => void ipcRenderer.off(channel, hear)
  },
}

const desktopBridge: DesktopBridge = {
  showNotification: input => ipcRenderer.invoke('bridge:showNotification', input),
  hasFeature: input => ipcRenderer.invoke('bridge:hasFeature', input),
}

contextBridge.exposeInMainWorld('quorvex', host)
contextBridge.exposeInMainWorld('desktopBridge', desktopBridge)
