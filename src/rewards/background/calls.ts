/** What one side of a message port lets the other call. */
type Operations = Readonly<Record<string, (...args: never[]) => Promise<unknown>>>

type Port = {
  postMessage(message: unknown): void
  addEventListener(type: 'message', listener: (event: MessageEvent<Message>) => void): void
  addEventListener(type: 'error', listener: (event: ErrorEvent) => void): void
}
type Message =
  | { readonly call: number; readonly name: string; readonly args: never[] }
  | { readonly answered: number; readonly value: unknown }
  | { readonly failed: number; readonly reason: string }

/** Calls across a message port look like calls of this side: both sides offer operations and use the other's. */
export function connectCalls<Theirs extends Operations>(port: Port, ours: Operations): Theirs {
  const waiting = new Map<number, { resolve(value: unknown): void; reject(reason: Error): void }>()
  let calls = 0

  port.addEventListener('message', ({ data }) => {
    if ('call' in data) {
      void ours[data.name]!(...data.args).then(
        (value) => port.postMessage({ answered: data.call, value }),
        (error: unknown) => port.postMessage({ failed: data.call, reason: String(error) }),
      )
      return
    }
    const id = 'answered' in data ? data.answered : data.failed
    if ('answered' in data) waiting.get(id)?.resolve(data.value)
    else waiting.get(id)?.reject(new Error(data.reason))
    waiting.delete(id)
  })

  // The other side has broken down.
  port.addEventListener('error', ({ message }) => {
    for (const { reject } of waiting.values()) reject(new Error(message))
    waiting.clear()
  })

  const call = (name: string, args: unknown[]) =>
    new Promise((resolve, reject) => {
      calls += 1
      waiting.set(calls, { resolve, reject })
      port.postMessage({ call: calls, name, args })
    })
  return new Proxy({} as Theirs, {
    get: (_, name) =>
      // With a `then` it would be taken for a promise by whoever awaits it.
      name === 'then' ? undefined : (...args: unknown[]) => call(String(name), args),
  })
}
