import { startTransition, useEffect, useState } from 'react'
import { onPaint } from './onPaint.ts'

/**
 * True once the browser has painted what was drawn with this key: for what lies out of sight and may come a moment
 * later.
 */
export function usePainted(key = ''): boolean {
  const [painted, setPainted] = useState<string | null>(null)
  useEffect(() => onPaint(() => startTransition(() => setPainted(key))), [key])
  return painted === key
}
