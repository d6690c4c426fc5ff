import { readFileSync } from 'node:fs'
import type { Browser } from 'puppeteer-core'

const PAGE_BYTES = 4096
const PAGES = 20_000

/** In ms. Virtual machines can ask far more than a PC does, which no screen can help. */
function pricePerPage(): number {
  const memory = new Uint8Array(PAGES * PAGE_BYTES)
  const start = performance.now()
  for (let at = 0; at < memory.length; at += PAGE_BYTES) memory[at] = 1
  return (performance.now() - start) / PAGES
}

/** Pages of memory that the main thread of a process has been given so far. Only Linux says it. */
function pagesOf(processId: number): number {
  try {
    const facts = readFileSync(`/proc/${processId}/task/${processId}/stat`, 'utf8')
    // The name in brackets may hold spaces.
    return Number(facts.slice(facts.lastIndexOf(')') + 2).split(' ')[7])
  } catch {
    return 0
  }
}

/** Answers how long the windows' main threads have waited so far for new memory, in ms. */
export async function watchNewMemory(browser: Browser): Promise<() => Promise<number>> {
  const price = pricePerPage()
  const session = await browser.target().createCDPSession()
  return async () => {
    const { processInfo } = await session.send('SystemInfo.getProcessInfo')
    const windows = processInfo.filter(({ type }) => type === 'renderer')
    return price * windows.reduce((sum, { id }) => sum + pagesOf(id), 0)
  }
}
