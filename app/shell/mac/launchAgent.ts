import { access, mkdir, rm, writeFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { dirname, join } from 'node:path'
import type { LaunchAtLoginControl } from '../Shell.ts'

const LABEL = 'com.tallywren.app'
const agentPath = () => join(homedir(), 'Library', 'LaunchAgents', `${LABEL}.plist`)

const escaped = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')

export const agent = (command: readonly string[]) => `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
  <key>Label</key><string>${LABEL}</string>
  <key>ProgramArguments</key><array>${command.map((part) => `<string>${escaped(part)}</string>`).join('')}</array>
  <key>RunAtLoad</key><true/>
  <key>ProcessType</key><string>Interactive</string>
</dict>
</plist>
`

export const launchAgent = (command: readonly string[] | null): LaunchAtLoginControl => ({
  supported: command !== null,
  enabled: () =>
    access(agentPath()).then(
      () => true,
      () => false,
    ),
  set: async (wanted) => {
    const path = agentPath()
    if (!wanted || !command) return rm(path, { force: true })
    await mkdir(dirname(path), { recursive: true })
    await writeFile(path, agent([...command, '--at-login']))
  },
})
