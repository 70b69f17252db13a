import type { LiveTransport } from '#live/live-transport.ts'
import { createListeners, safely, type Stop } from '#src/lib/listeners.ts'
import { asError } from './record-errors.ts'

export type TopicWatch = {
  readonly topic: string
  readonly handle: (item: unknown) => void
  readonly refused?: (error: Error) => void
}

/** Fulfils `ready` when every topic is subscribed or refused. */
export type StopWatching = Stop & { readonly ready: Promise<void> }
export type Watch = (watches: readonly TopicWatch[], onReconnect: (since?: number) => void) => StopWatching

type Subscription = { ready: Promise<void>; stop?: Stop }
type Topic = { readonly name: string; readonly watches: Set<TopicWatch>; subscription?: Subscription }

const multiplexers = new WeakMap<LiveTransport, Watch>()

/** Subscribes to each topic once, however many parts of a page watch it. */
export function topicMultiplexer(transport: LiveTransport | undefined): Watch {
  if (!transport) return () => Object.assign(() => {}, { ready: Promise.resolve() })
  const known = multiplexers.get(transport) ?? multiplex(transport)
  multiplexers.set(transport, known)
  return known
}

function multiplex(transport: LiveTransport): Watch {
  const topics = new Map<string, Topic>()
  const reconnects = createListeners<[since?: number]>()
  let stopReconnects: Stop | undefined

  function topicNamed(name: string): Topic {
    const topic = topics.get(name) ?? { name, watches: new Set() }
    topics.set(name, topic)
    return topic
  }

  function leave(topic: Topic, watch: TopicWatch) {
    topic.watches.delete(watch)
    if (topic.watches.size > 0 || topics.get(topic.name) !== topic) return
    topics.delete(topic.name)
    const { subscription } = topic
    if (subscription?.stop) subscription.stop()
    else void subscription?.ready.then(() => subscription.stop?.())
  }

  return (watches, onReconnect) => {
    const joined = watches.map(watch => {
      const topic = topicNamed(watch.topic)
      // A copy, since the same watch may be given again before this one is stopped.
      const own = { ...watch }
      topic.watches.add(own)
      const { ready } = topic.subscription ?? subscribe(transport, topic)
      return { topic, own, ready }
    })
    const stopReconnect = reconnects.add(onReconnect)
    stopReconnects ??= transport.onReconnect(reconnects.tell)

    const stop = () => {
      for (const { topic, own } of joined) leave(topic, own)
      stopReconnect()
      if (reconnects.count() > 0) return
      stopReconnects?.()
      stopReconnects = undefined
    }
    return Object.assign(stop, { ready: Promise.all(joined.map(({ ready }) => ready)).then(() => {}) })
  }
}

function subscribe(transport: LiveTransport, topic: Topic): Subscription {
  const subscription: Subscription = { ready: Promise.resolve() }
  topic.subscription = subscription

  const hear = (item: unknown) => {
    for (const { handle } of Array.from(topic.watches)) safely(() => handle(item))
  }
  const fail = (reason: unknown) => {
    // The next watch of the topic subscribes afresh, for all of them.
    if (topic.subscription === subscription) topic.subscription = undefined
    if (topic.watches.size === 0) return
    const error = asError(reason)
    const concerned = Array.from(topic.watches).filter(watch => watch.refused)
    if (concerned.length === 0) console.error(`live: subscribing to "${topic.name}" failed`, error)
    for (const { refused } of concerned) safely(() => refused?.(error))
  }
  subscription.ready = transport.subscribe(topic.name, hear, fail).then(stop => void (subscription.stop = stop), fail)
  return subscription
}
