import { join } from 'node:path'
import { BrowserWindow, ipcMain, utilityProcess } from 'electron'
import { serveBridge } from '../bridge/serve.ts'
import { startComputerLink, type ComputerLinkOptions } from './computer-link.ts'
import { superviseFolderHelper } from './folder-helper.ts'
import { notifications } from './notifications.ts'
import { superviseRunnerHelper } from './runner-helper.ts'

type DesktopShellOptions = {
  /** The origin of the application's pages. */
  readonly origin: string
  /** Brings the main window forward and leads its page to the path. */
  readonly openLink: (path: string) => void
  readonly computer: Omit<ComputerLinkOptions, 'runner'>
}

type Message = { readonly title: string; readonly body: string; readonly link: string }

/** What the desktop adds to the pages: notifications, and work in the folders of this computer. */
export function startDesktopShell({ origin, openLink, computer: setup }: DesktopShellOptions) {
  /** False where the system has no notifications. */
  function notify({ title, body, link }: Message): boolean {
    if (!notifications.supported) return false
    notifications.show({ title, body, onClick: () => openLink(link) })
    return true
  }
  const hasWindow = (id: number) => BrowserWindow.getAllWindows().some(({ webContents }) => webContents.id === id)
  const stopBridge = serveBridge(
    ipcMain,
    { origin, hasWindow },
    {
      showNotification: message => ({ status: notify(message) ? 'shown' : 'not-here' }),
      hasFeature: ({ feature }) => ({ here: feature !== 'notifications' || notifications.supported }),
    },
  )

  const runner = superviseRunnerHelper(() => startHelper('runner-helper', 'Runner helper'))
  const computer = startComputerLink({ ...setup, runner })
  const folders = superviseFolderHelper({
    start: () => startHelper('folder-helper', 'Folder helper'),
    grants: () => computer.folders(),
  })

  return {
    folders,
    runner,
    computer,
    notify,
    closeNotices: () => notifications.closeAll(),
    stop(): void {
      stopBridge()
      computer.stop()
      runner.stop()
      folders.stop()
    },
  }
}

/** Helpers are built beside the main script. */
const startHelper = (script: string, serviceName: string) =>
  utilityProcess.fork(join(import.meta.dirname, `${script}.cjs`), [], { serviceName })
