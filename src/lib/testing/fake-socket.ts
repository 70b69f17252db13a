type Message = { readonly type: string; readonly [field: string]: unknown }

/** Takes the place of `WebSocket`, and stands in for the other end as well. */
export class FakeSocket extends EventTarget {
  static readonly OPEN = 1
  static all: FakeSocket[] = []
  readyState = 0
  sent: Message[] = []
  readonly url: string
  constructor(url: string) {
    super()
    this.url = url
    FakeSocket.all.push(this)
  }
  send(text: string) {
    this.sent.push(JSON.parse(text))
  }
  close() {
    this.end(1000)
  }
  end(code: number) {
    this.readyState = 3
    this.dispatchEvent(new CloseEvent('close', { code }))
  }
  open() {
    this.readyState = 1
    this.dispatchEvent(new Event('open'))
    return this
  }
  say(type: string, fields: object = {}) {
    this.dispatchEvent(new MessageEvent('message', { data: JSON.stringify({ type, ...fields }) }))
  }
  types = () => this.sent.map(({ type }) => type)
}
