import { habitsIntroSeen } from '@/habits/introSeen.ts'
import { Pill } from '@/ui/controls/Pill.tsx'
import { AboutCard } from './AboutCard.tsx'
import { AiEndpointField } from './AiEndpointField.tsx'
import { CaptureHotkeyField } from './CaptureHotkeyField.tsx'
import { DataCard } from './DataCard.tsx'
import type { EntryBlocks } from './entryBlocks.tsx'
import { HelpList } from './HelpList.tsx'
import type { SettingEntry, SettingInputs } from './settingEntry.ts'
import { ShortcutListEditor } from './ShortcutListEditor.tsx'

/** Keyboard, assistant, data and help. */
export function toolEntries(
  { settings, updateSettings, navigate, notify }: SettingInputs,
  { section, patch, keyChanged, fieldChanged, resetKeys, resetFields }: EntryBlocks,
): SettingEntry[] {
  return [
    {
      id: 'capture-key',
      group: 'keyboard',
      title: 'Quick capture, from anywhere',
      desc: 'Opens a tiny note box over any app, even when Pellmora is minimized.',
      keywords: 'capture global hotkey quick note shortcut inbox',
      control: (
        <CaptureHotkeyField
          value={section('notes').captureHotkey}
          notify={notify}
          onChange={(captureHotkey) => patch('notes', { captureHotkey })}
        />
      ),
      changed: fieldChanged('notes', 'captureHotkey'),
      reset: resetFields('notes', 'captureHotkey'),
    },
    {
      id: 'shortcuts',
      group: 'keyboard',
      title: 'In-app shortcuts',
      desc: 'Click a shortcut, then press the keys you want. Use Ctrl or Alt with a key.',
      keywords: 'keyboard shortcuts keys hotkeys navigate rebind customize',
      full: true,
      control: (
        <ShortcutListEditor
          shortcuts={settings.shortcuts}
          onChange={(shortcuts) => updateSettings({ shortcuts })}
        />
      ),
      changed: keyChanged('shortcuts'),
    },
    {
      id: 'ai-endpoint',
      group: 'ai',
      title: 'Assistant address',
      desc: 'Your local Ollama server by default. Later this points to the Pellmora backend.',
      keywords: 'ai assistant endpoint ollama address server url connection',
      full: true,
      control: (
        <AiEndpointField
          endpoint={settings.aiEndpoint ?? ''}
          onChange={(aiEndpoint) => updateSettings({ aiEndpoint })}
        />
      ),
      changed: keyChanged('aiEndpoint'),
      reset: resetKeys('aiEndpoint'),
    },
    {
      id: 'ai-access',
      group: 'ai',
      title: 'What the assistant can read',
      desc: 'Choose which sections the assistant may look at. It always asks before changing anything.',
      keywords: 'ai assistant access permissions privacy sections',
      control: <Pill>Soon</Pill>,
      changed: false,
    },
    {
      id: 'data',
      group: 'data',
      title: 'Your data',
      desc: 'Back up, restore, and see where everything lives.',
      keywords: 'data backup restore export import storage folder privacy copy',
      full: true,
      control: <DataCard notify={notify} />,
      changed: false,
    },
    {
      id: 'help',
      group: 'help',
      title: 'How each section works',
      desc: 'A line on every section. Click one to open it.',
      keywords: 'help guide how tutorial sections learn',
      full: true,
      control: (
        <HelpList
          navigate={navigate}
          onReplayHabits={() => {
            habitsIntroSeen.set(false)
            navigate('/habits')
          }}
        />
      ),
      changed: false,
    },
    {
      id: 'about',
      group: 'help',
      title: 'About',
      desc: '',
      keywords: 'about version credits app',
      full: true,
      control: <AboutCard />,
      changed: false,
    },
  ]
}
