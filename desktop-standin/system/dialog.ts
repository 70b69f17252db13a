import { desktop } from '../desktop.ts'
import { strict } from '../strict.ts'

export const dialog = strict<Pick<Electron.Dialog, 'showErrorBox' | 'showMessageBox'>>('dialog', {
  showMessageBox: async (...args: unknown[]) => {
    const { message, detail, buttons = ['OK'], defaultId = 0 } = args.at(-1) as Electron.MessageBoxOptions
    const response = desktop.answer ?? defaultId
    desktop.messageBoxes.push({ message, detail, buttons })
    desktop.answer = undefined
    return { response, checkboxChecked: false }
  },
  showErrorBox(message, detail) {
    desktop.messageBoxes.push({ message, detail, buttons: ['OK'] })
    console.error(`${message}\n${detail}`)
  },
})
