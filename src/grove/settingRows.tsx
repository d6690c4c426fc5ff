import { snapshotFieldLabels } from './snapshotFields.ts'
import { BlockedList } from './BlockedList.tsx'
import type { GroveValue } from '@/friends/groveStore.tsx'
import { systemName } from '@/platform/index.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Checkbox } from '@/ui/controls/Checkbox.tsx'
import { RotateCcw, Trash2 } from '@/ui/icons/icons.tsx'
import { SettingSwitch, SettingTicks } from '@/settings/rows/controls.tsx'
import { defaultSettings } from '@/settings/defaultSettings.ts'
import { inGroup, type SettingEntry, type SettingKit } from '@/settings/rows/settingEntry.ts'
import { switchRow } from '@/settings/rows/valueRows.tsx'

export function groveRows(grove: GroveValue, kit: SettingKit): SettingEntry[] {
  if (!grove.available) return []
  const { section, field } = kit
  const isOn = section('grove').enabled !== false
  const use: SettingEntry = {
    id: 'grove-use',
    group: 'grove',
    title: 'Use Grove',
    desc: 'Off hides everything about friends and stops Grove from checking for news. Your cloud card stays as it is.',
    keywords: 'grove friends social use turn off on enable disable pause',
    control: switchRow(field('grove', 'enabled'), 'Use Grove').control,
    changed: false,
  }
  return isOn ? [use, ...cardRows(grove), ...sharingRows(kit), ...codeRows(grove)] : [use]
}

const canChangeCard = ({ me, status }: GroveValue): boolean => me !== null && status.state !== 'offline'

/** Why there is no card to change yet; empty when there is one. */
function cardHint({ me, signedIn }: GroveValue): string {
  if (!signedIn) return 'Sign in and start your grove from Profile first.'
  return me ? '' : 'Start your grove from Profile first.'
}

/** These live on the Grove card in the cloud, not in the settings. */
function cardRows(grove: GroveValue): SettingEntry[] {
  const { me } = grove
  const disabled = !canChangeCard(grove) || grove.busy
  return [
    {
      id: 'grove-approve',
      group: 'grove',
      title: 'Ask before people can grow with you',
      desc: cardHint(grove) || 'On: someone you have not accepted cannot see your card until you say yes.',
      keywords: 'grove approve ask follow request friends privacy',
      control: (
        <SettingSwitch
          label="Ask before people can grow with you"
          checked={me !== null && me.approveFollowers !== false}
          disabled={disabled}
          onChange={(approveFollowers) => void grove.saveMe({ approveFollowers })}
        />
      ),
      changed: me?.approveFollowers === false,
    },
    {
      id: 'grove-findable',
      group: 'grove',
      title: 'Let people find me by my grove code',
      desc: cardHint(grove) || 'Off: your code finds no one, even when it is right.',
      keywords: 'grove findable find code search friends privacy',
      control: (
        <SettingSwitch
          label="Let people find me by my grove code"
          checked={me !== null && me.findable !== false}
          disabled={disabled}
          onChange={(findable) => void grove.saveMe({ findable })}
        />
      ),
      changed: me?.findable === false,
    },
    {
      id: 'grove-leaves',
      group: 'grove',
      title: 'Leaves from my grove',
      desc:
        cardHint(grove) || 'A leaf is a one-tap kind word from someone you grow with. Off: you receive none.',
      keywords: 'grove leaves kudos kind words friends',
      control: (
        <SettingSwitch
          label="Leaves from my grove"
          checked={me?.leavesFrom === 'grove'}
          disabled={disabled}
          onChange={(on) => void grove.saveMe({ leavesFrom: on ? 'grove' : 'off' })}
        />
      ),
      changed: me?.leavesFrom === 'off',
    },
    {
      id: 'grove-blocked',
      group: 'grove',
      title: 'Blocked people',
      desc: 'People you blocked cannot find you or see your card, and they are never told. Unblock to let them find you with your code again.',
      keywords: 'grove blocked block unblock people friends privacy',
      full: true,
      control: <BlockedList />,
      changed: false,
    },
  ]
}

function sharingRows({ section, patch, field }: SettingKit): SettingEntry[] {
  const { visibility: stored } = section('grove')
  const visibility = { ...defaultSettings.grove.visibility, ...stored }
  return [
    {
      id: 'grove-visible',
      group: 'grove',
      title: 'What friends can see',
      desc: 'Only people who grow with you see these, and only what is ticked. Unticked things are never shown to them. Your diary, notes, tasks, coins and goals are never shared.',
      keywords: 'grove visibility share show friends snapshot privacy week level focus badges',
      full: true,
      control: (
        <SettingTicks>
          {snapshotFieldLabels.map(({ key, label }) => (
            <Checkbox
              key={key}
              checked={visibility[key]}
              onChange={(on) => patch('grove', { visibility: { ...visibility, [key]: on } })}
            >
              {label}
            </Checkbox>
          ))}
        </SettingTicks>
      ),
      changed: false,
    },
    {
      id: 'grove-native',
      group: 'grove',
      title: 'Tell me on this PC',
      desc: `A ${systemName === 'Windows' ? 'Windows' : 'desktop'} notice when someone asks to grow with you or invites you. Quiet hours still apply.`,
      keywords: 'grove notification notice windows request invite friends',
      ...switchRow(field('grove', 'nativeNotify'), 'Tell me on this PC'),
    },
  ]
}

function codeRows(grove: GroveValue): SettingEntry[] {
  const disabled = !canChangeCard(grove) || grove.busy
  return inGroup('grove', [
    {
      id: 'grove-rotate',
      title: 'Rotate my grove code',
      desc:
        cardHint(grove) ||
        'Get a new code. The old one stops working; people who already grow with you stay.',
      keywords: 'grove code rotate new change reset friends',
      control: (
        <Button size="sm" icon={RotateCcw} disabled={disabled} onClick={() => void grove.rotateWithConfirm()}>
          Rotate code
        </Button>
      ),
    },
    {
      id: 'grove-delete',
      title: 'Delete my Grove data',
      desc:
        cardHint(grove) ||
        'Removes your card, code and the people you grow with from the cloud. Shared goals of friends leave this PC; those that you own stay as copies. Your own tasks, goals and habits stay. To step away without deleting, pause Grove.',
      keywords: 'grove delete remove data erase leave friends privacy pause',
      control: (
        <Button
          size="sm"
          variant="danger"
          icon={Trash2}
          disabled={disabled || !grove.signedIn}
          onClick={() => void grove.deleteWithConfirm()}
        >
          Delete my Grove data
        </Button>
      ),
    },
  ])
}
