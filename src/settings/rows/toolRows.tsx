import { Pill } from '@/ui/controls/Pill.tsx'
import { AiEndpointField } from '../assistant/AiEndpointField.tsx'
import { CaptureHotkeyField } from '../keyboard/CaptureHotkeyField.tsx'
import { DataCard } from '../data/DataCard.tsx'
import type { SettingEntry, SettingKit } from './settingEntry.ts'
import { ShortcutListEditor } from '../keyboard/ShortcutListEditor.tsx'

/** Keyboard, assistant and data. */
export function toolRows(
  isSignedIn: boolean,
  { settings, updateSettings, notify, section, patch, ofKeys, ofFields }: SettingKit,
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
      ...ofFields('notes', 'captureHotkey'),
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
      changed: ofKeys('shortcuts').changed,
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
      ...ofKeys('aiEndpoint'),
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
      control: <DataCard isSignedIn={isSignedIn} notify={notify} />,
      changed: false,
    },
  ]
}
