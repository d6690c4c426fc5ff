import { askAssistant } from '@/platform/index.ts'

export type AssistantAnswer = { readonly reached: boolean; readonly text: string }

export async function testAssistant(endpoint: string): Promise<AssistantAnswer> {
  const status = await askAssistant(endpoint).catch(() => null)
  if (status === null)
    return {
      reached: false,
      text: 'Not reachable. AI features stay unavailable; everything else works offline.',
    }
  return status >= 200 && status < 300
    ? { reached: true, text: 'Connected. The assistant can reach this address.' }
    : { reached: false, text: `The server answered with an error (${status}).` }
}
