import { useCallback, useRef, useState } from 'react'
import type { BellMessage } from './bellMessage.ts'

/** The messages of the bell, newest first; a reload starts without any. */
export function useBellMessages() {
  const [messages, setMessages] = useState<readonly BellMessage[]>([])
  const lastId = useRef(0)
  const add = useCallback((message: Omit<BellMessage, 'id'>) => {
    // Two messages of the same millisecond must be dismissed one by one.
    const id = Math.max(message.timestamp.getTime(), lastId.current + 1)
    lastId.current = id
    setMessages((list) => [{ id, ...message }, ...list])
  }, [])
  const dismiss = useCallback(
    (id: number) => setMessages((list) => list.filter((message) => message.id !== id)),
    [],
  )
  const clear = useCallback(() => setMessages([]), [])
  return { messages, add, dismiss, clear }
}
