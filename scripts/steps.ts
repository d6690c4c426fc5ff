import { spawn } from 'node:child_process'

/** Runs one step with its output in sight; a failed step ends the script with its code, and what runs beside it. */
export async function step(
  title: string,
  args: readonly string[],
  env: NodeJS.ProcessEnv = {},
): Promise<void> {
  console.log(`\n▸ ${title}`)
  const child = spawn(process.execPath, [...args], { stdio: 'inherit', env: { ...process.env, ...env } })
  const stop = () => child.kill()
  process.once('exit', stop)
  const code = await new Promise<number>((resolve) => child.once('exit', (exit) => resolve(exit ?? 1)))
  process.off('exit', stop)
  if (code !== 0) {
    console.error(`\n✗ ${title} failed.`)
    process.exit(code)
  }
}
