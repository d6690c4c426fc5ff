import type { TestProject } from 'vitest/node'
import { openCloudKeeper } from './cloudKeeper.ts'

declare module 'vitest' {
  interface ProvidedContext {
    readonly cloudKeeper: string
  }
}

export default async function setup({ provide }: TestProject) {
  const given = process.env.PELLMORA_TEST_CLOUD
  const keeper = given ? undefined : await openCloudKeeper()
  provide('cloudKeeper', given ?? keeper!.address)
  return keeper?.close
}
