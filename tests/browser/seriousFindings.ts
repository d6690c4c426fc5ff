import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { Page } from 'puppeteer-core'

const axeSource = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')

export type Finding = { readonly id: string; readonly impact: string; readonly nodes: readonly string[] }

/** What would keep somebody from using the page, or only what its colours do to that. */
export async function seriousFindings(page: Page, onlyColours = false): Promise<readonly Finding[]> {
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axeSource)
  return page.evaluate(
    async (rules) => {
      await Promise.all(
        document
          .getAnimations()
          .filter((animation) => animation.effect?.getComputedTiming().endTime !== Infinity)
          .map((animation) => animation.finished.catch(() => undefined)),
      )
      type Result = { id: string; impact: string; nodes: { html: string }[] }
      const { axe } = window as unknown as {
        axe: { run(options: object): Promise<{ violations: Result[] }> }
      }
      const { violations } = await axe.run({ resultTypes: ['violations'], selectors: false, ...rules })
      return violations
        .filter(({ impact }) => impact === 'serious' || impact === 'critical')
        .map(({ id, impact, nodes }) => ({ id, impact, nodes: nodes.map(({ html }) => html.slice(0, 200)) }))
    },
    onlyColours ? { runOnly: ['color-contrast', 'link-in-text-block'] } : {},
  )
}
