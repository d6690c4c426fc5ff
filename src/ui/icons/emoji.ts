/*
 * Finds the icon that stands for an emoji. The table pairs icons with emoji text, is turned into a
 * map once when the module loads, and serves both lookups from there. Table entries and incoming
 * text pass through the same key function, so they agree with or without selectors and joiners. An
 * emoji without an entry gives undefined, and the caller chooses the substitute, as EmojiIcon does
 * with Sparkles.
 */
import * as icons from './icons.tsx'
import type { IconComponent } from './createIcon.tsx'

/**
 * Emoji in a row are separated by exactly one space; a second space would add an empty key, which
 * blank input would then match. If an emoji stands in two rows, the later row wins.
 */
const emojiByIcon: readonly (readonly [icon: IconComponent, emoji: string])[] = [
  [icons.Target, '🎯'],
  [icons.Dumbbell, '💪'],
  [icons.Sprout, '🌱 🪴'],
  [icons.Trophy, '🏆'],
  [icons.BookOpen, '📚 📔 📖'],
  [icons.Moon, '🌙 😴 🌌'],
  [icons.Droplets, '💧 🚰 💦'],
  [icons.Footprints, '🚶 🚶\u200D♂ 🏃'],
  [icons.PenLine, '✍'],
  [icons.PhoneOff, '📵'],
  [icons.PartyPopper, '🎉 🎪'],
  [icons.Zap, '⚡'],
  [icons.Flame, '🔥'],
  [icons.FileText, '📝 📄'],
  [icons.Coins, '💰'],
  [icons.Palette, '🎨'],
  [icons.Heart, '🙏 💜 ❤ 💖'],
  [icons.Square, '🟫 🪟 🚪 🟦'],
  [icons.Sparkles, '✨ 🧹 🌈'],
  [icons.Battery, '🔋'],
  [icons.Leaf, '🧘 🥗 🍀 🌿 🌵'],
  [icons.Lightbulb, '💡 🔬'],
  [icons.Plane, '✈'],
  [icons.GraduationCap, '🎓'],
  [icons.MessageCircle, '💭 🗣 💬'],
  [icons.BatteryLow, '🪫'],
  [icons.CloudSun, '🌤'],
  [icons.Cloud, '🌥'],
  [icons.CloudRain, '⛈'],
  [icons.Folder, '📁'],
  [icons.Phone, '📞'],
  [icons.Music, '🎸 🎵'],
  [icons.Brain, '🧠'],
  [icons.Repeat, '🔁'],
  [icons.Monitor, '💻 🖥'],
  [icons.Home, '🏠 🏡'],
  [icons.Apple, '🍎'],
  [icons.Flower2, '🌻 🌸 🌼 🌷 🏵 🌺 🪻'],
  [icons.Sunrise, '🌅'],
  [icons.Flag, '🗺 🏁 🪧'],
  [icons.Sun, '☀'],
  [icons.Eye, '👀 👁'],
  [icons.ListChecks, '📋'],
  [icons.Pin, '📌'],
  [icons.Star, '⭐ 💎'],
  [icons.Briefcase, '💼'],
  [icons.User, '👤'],
  [icons.ShoppingCart, '🛒'],
  [icons.Bell, '🔔'],
  [icons.Wrench, '🛠 🔧'],
  [icons.Rocket, '🚀'],
  [icons.Armchair, '🛋 🪑 🛏'],
  [icons.Coffee, '☕'],
  [icons.Headphones, '🎧'],
  [icons.Smile, '🙂 🦷 🎭 😄 😌 🙆 👅'],
  [icons.PawPrint, '🐱 🐶 🐈'],
  [icons.Calendar, '🗓 📅'],
  [icons.Hand, '✋ 🙅 🤲 🙌 🖐'],
  [icons.Trees, '🪵 🌳'],
  [icons.MapPin, '📍'],
  [icons.Play, '▶'],
  [icons.BellOff, '🔕'],
  [icons.Wind, '🌬 😮\u200D💨 👃'],
  [icons.Link2, '📎'],
  [icons.CheckCircle, '✅'],
  [icons.BarChart3, '📊 📈 📉 🧮'],
  [icons.Landmark, '🏢'],
  [icons.Mail, '📧'],
  [icons.Gift, '🎂 🎁 🍰'],
  [icons.Car, '🚗 🚂 🚃'],
  [icons.Utensils, '🍽'],
  [icons.Pencil, '✏'],
  [icons.Globe, '🌍'],
  [icons.PenTool, '📐'],
  [icons.Pen, '🖊'],
  [icons.HeartPulse, '💊 🏥'],
  [icons.Clapperboard, '🎬'],
  [icons.Camera, '📷'],
  [icons.Gamepad2, '🎮'],
  [icons.Lock, '🔒'],
  [icons.KeyRound, '🔑'],
  [icons.Settings, '⚙'],
  [icons.Volume2, '📢 👂'],
  [icons.Timer, '🍅 ⏱'],
  [icons.Frown, '😞 🙁'],
  [icons.Meh, '😐'],
  [icons.Waves, '🌊'],
  [icons.Mountain, '🏔'],
  [icons.Users, '👨\u200D👩\u200D👧'],
  [icons.Search, '🔭 🔎'],
  [icons.RefreshCw, '🔄'],
  [icons.ArrowDown, '↙ ↘'],
  [icons.Loader, '🌀'],
  [icons.Circle, '🟠'],
  [icons.Image, '🖼'],
  [icons.Inbox, '📥'],
  [icons.StickyNote, '🗒'],
  [icons.Hourglass, '⏳'],
  [icons.Box, '🧊'],
]

/** The same emoji is typed with and without its variation selector. */
export function normalizeEmoji(text: string | null | undefined): string {
  // The selector goes before the trim, so a space in front of a trailing selector is removed too.
  // Null and undefined become the empty string.
  return (text ?? '').replaceAll('\uFE0F', '').trim()
}

// Joined sequences also arrive without their joiners, from text that passed through a plain-text filter.
const lookupKey = (text: string | null | undefined) => normalizeEmoji(text).replaceAll('\u200D', '')

/**
 * The Heart row, for example, yields four pairs that lead to the same component. Keys match whole,
 * so a joined sequence needs an entry beside its first emoji.
 */
const iconsByEmoji: ReadonlyMap<string, IconComponent> = new Map(
  emojiByIcon.flatMap(([icon, emoji]) => emoji.split(' ').map((each) => [lookupKey(each), icon] as const)),
)

export function iconForEmoji(emoji: string | null | undefined): IconComponent | undefined {
  return iconsByEmoji.get(lookupKey(emoji))
}

/**
 * Gives the name passed to createIcon, such as PenLine for ✍. That name has to equal the export
 * name if it is to be found in appIconComponents.
 */
export function iconNameForEmoji(emoji: string | null | undefined): string | undefined {
  return iconForEmoji(emoji)?.displayName
}
