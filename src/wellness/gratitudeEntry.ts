import { diaryService } from '@/diary/diaryService.ts'
import { isVaultUnlocked } from '@/diary/vault.ts'

/** Writes a good thing into today's Diary. False when the Diary is locked: the line then stays unwritten. */
export async function keepGratitude(line: string): Promise<boolean> {
  const vault = await diaryService.hasVault()
  if (vault && !isVaultUnlocked()) return false
  const text = line.replaceAll('&', '&amp;').replaceAll('<', '&lt;')
  await diaryService.save(
    { entry_type: 'gratitude', title: 'One good thing', content: `<p>${text}</p>` },
    { vault },
  )
  return true
}
