import { EventEmitter } from 'node:events'
import { desktop } from '../desktop.ts'
import { strictClass } from '../strict.ts'

export class Notification
  extends EventEmitter
  implements Pick<Electron.Notification, 'body' | 'close' | 'show' | 'title'>
{
  static isSupported = () => !process.env.STANDIN_NO_NOTIFICATIONS

  readonly title: string
  readonly body: string

  constructor({ title = '', body = '' }: Electron.NotificationConstructorOptions = {}) {
    super()
    this.title = title
    this.body = body
  }

  show() {
    desktop.notifications.push(this)
    this.emit('show', {})
  }

  close() {
    if (!desktop.notifications.includes(this)) return
    desktop.notifications.splice(desktop.notifications.indexOf(this), 1)
    this.emit('close', {})
  }
}
strictClass(Notification)
