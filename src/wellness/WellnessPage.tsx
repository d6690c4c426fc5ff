/*
 * Draws the wellness page and decides what lies over it: a practice player, the evening routine or
 * an article that takes the page's place. Two independent states hold this, one for the overlay
 * and one for the article, and both the address and the sections of the page set them. A ticking
 * clock supplies the day for which the figures and the check-in are read. A finished practice goes
 * through the Diary, if asked, then into the log, and only then is the overlay left.
 */
import { useEffect, useLayoutEffect, useRef, useState, type RefObject } from 'react'
import { useNavigate, useSearchParams } from 'react-router-dom'
import { dayKey } from '@/dates/dates.ts'
import { useDiaryKey } from '@/diary/lock/useDiaryKey.ts'
import { moodFor } from '@/diary/diaryWords.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useStored } from '@/store/storedValue.ts'
import { PageHeader } from '@/ui/page/PageHeader.tsx'
import { announceBreakTaken } from './reminders/BreakReminder.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { Moon } from '@/ui/icons/icons.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import { useToast } from '@/ui/toasts/toasts.tsx'
import type { Article } from './articles/article.ts'
import { wellnessArticles } from './articles/articles.ts'
import { checkinOf, checkinValue } from './checkinValue.ts'
import { EveningRoutineDialog } from './evening/EveningRoutineDialog.tsx'
import { keepGratitude } from './gratitudeEntry.ts'
import { Library } from './library/Library.tsx'
import { OpenArticle } from './library/OpenArticle.tsx'
import { CalmToolkit } from './page/CalmToolkit.tsx'
import { wellnessGreeting } from './page/checkIn.ts'
import { CheckInCard } from './page/CheckInCard.tsx'
import { ReminderPanels } from './page/ReminderPanels.tsx'
import { TodayFigures } from './page/TodayFigures.tsx'
import { PracticePlayer, type Gratitude } from './player/PracticePlayer.tsx'
import { practiceOf, wellnessPractices, type Practice } from './practices/practices.ts'
import { windDownState } from './reminders/windDown.ts'
import styles from './WellnessPage.module.css'
import { wellnessLog } from './wellnessService.ts'
import { useWellness } from './wellnessStore.ts'

/** What lies over the page. A practice that the evening routine asked for leads back to it. */
type Overlay =
  | { readonly view: 'routine' }
  | { readonly view: 'practice'; readonly practice: Practice; readonly fromRoutine?: boolean }

/**
 * Thirty seconds, so the banner may lag that far behind the minute at which its state changes.
 */
const refreshMs = 30_000
/** What an address may ask for; it is followed once and leaves the address. */
const requests = ['practice', 'winddown', 'articleId']

/**
 * Past bedtime the banner only speaks; every other state except off also offers the routine.
 */
function WindDownBanner({ now, onRoutine }: { readonly now: Date; readonly onRoutine: () => void }) {
  const state = windDownState(useSettings().settings.wellness.windDown, now)
  if (state === 'off') return null
  return (
    <div className={`row ${styles.banner}`}>
      <Moon size={20} />
      {state === 'bedtime' ? (
        <p>It&apos;s past your bedtime. The screen can wait until tomorrow.</p>
      ) : (
        <>
          <p>Wind-down time. The app is quiet now.</p>
          <Button onClick={onRoutine}>Evening routine</Button>
        </>
      )}
    </div>
  )
}

/** The reader takes the whole page; back in the library, the user stands where they left it. */
function useKeptPlace(page: RefObject<HTMLElement | null>, isShown: boolean): () => void {
  // Stays null until an article is first opened from the library, so the first showing of the page
  // moves neither scroll nor focus.
  const left = useRef<{ readonly top: number; readonly focus: Element | null }>(null)
  // A layout effect runs once the page is no longer hidden but before it is painted, so the user
  // never sees it at the wrong height. Focus is given back without scrolling, or it could undo the
  // position just set.
  useLayoutEffect(() => {
    if (!isShown || !left.current) return
    page.current?.closest('main')?.scrollTo(0, left.current.top)
    if (left.current.focus instanceof HTMLElement) left.current.focus.focus({ preventScroll: true })
  }, [isShown, page])
  return () => {
    left.current = { top: page.current?.closest('main')?.scrollTop ?? 0, focus: document.activeElement }
  }
}

export function WellnessPage() {
  const { settings } = useSettings()
  const navigate = useNavigate()
  const toast = useToast()
  const now = useNow(refreshMs)
  // Derived anew from each `now`, so a page left open past midnight moves on to the new day by
  // itself.
  const today = dayKey(now)
  const wellness = useWellness(today)
  // Counts only where there is a vault: without one a gratitude can go into the Diary anyway, with
  // one it needs the key.
  const hasDiaryKey = useDiaryKey()
  const [overlay, setOverlay] = useState<Overlay | null>(null)
  const [article, setArticle] = useState<Article | null>(null)
  const page = useRef<HTMLDivElement>(null)
  const keepPlace = useKeptPlace(page, article === null)
  const { run } = useInFlight()

  // What is stored may stem from an earlier day. It goes through `checkinOf` with today's key both
  // here and when an answer is merged in, so a new answer is laid over today's check-in only.
  const [storedCheckin, setCheckin] = useStored(checkinValue)
  const checkin = checkinOf(storedCheckin, today)

  const [params, setParams] = useSearchParams()
  const [followed, setFollowed] = useState<URLSearchParams | null>(null)
  // State is set while rendering, so the request is open in the first paint. Noting `params` first
  // ends the loop, as they differ by identity only when the address changes. Clearing the address
  // brings new, empty `params` through here, which match nothing and so leave the overlay and the
  // article open.
  if (params !== followed) {
    setFollowed(params)
    const practice = practiceOf(params.get('practice'))
    // A practice wins over the routine, while an article is looked up regardless:
    // `?winddown=1&articleId=3` opens the routine over article 3.
    if (practice) setOverlay({ view: 'practice', practice })
    else if (params.get('winddown')) setOverlay({ view: 'routine' })
    // Compared as text, so a missing parameter, which is null, matches no article.
    const wanted = wellnessArticles.find(({ id }) => String(id) === params.get('articleId'))
    if (wanted) setArticle(wanted)
  }
  const isAsked = requests.some((name) => params.has(name))
  // Replacing the entry keeps Back from leading to the request again. All parameters go, not just
  // the three requests.
  useEffect(() => {
    if (isAsked) setParams({}, { replace: true })
  }, [isAsked, setParams])

  const start = (practice: Practice) => setOverlay({ view: 'practice', practice })
  const openRoutine = () => setOverlay({ view: 'routine' })
  // A breathing practice begun in the routine returns to it; one begun on the page or by an
  // address closes to the page.
  const leavePractice = () =>
    setOverlay(overlay?.view === 'practice' && overlay.fromRoutine ? { view: 'routine' } : null)

  const finish = (practice: Practice, seconds: number, gratitude?: Gratitude) =>
    run(async () => {
      if (gratitude?.saveToDiary) {
        // A rejection and a plain false end alike: the player stays open with the words, and
        // nothing is logged yet.
        const isKept = await keepGratitude(gratitude.line).catch(() => false)
        if (!isKept) {
          toast?.showToast('Could not save it to your Diary. Your words are still here.', 'error')
          return
        }
        toast?.showToast('Saved to your Diary', 'success')
      }
      // Without a Diary entry a failed log keeps the player open for another try; with one it
      // closes, though the practice went unlogged.
      try {
        await wellnessLog.log(practice.id, seconds)
        announceBreakTaken()
      } catch {
        toast?.showToast('Could not save that practice. Try again.', 'error')
        // A second try would write the same line into the Diary again.
        if (!gratitude?.saveToDiary) return
      }
      leavePractice()
    })

  // The page is hidden rather than unmounted while an article is read, so its sections keep their
  // state. The player and the routine stand outside it and can therefore show over an article.
  return (
    <>
      {article && (
        <OpenArticle
          key={article.id}
          article={article}
          state={wellness.articles.get(article.id)}
          onBack={() => setArticle(null)}
          onBookmark={() => void wellness.toggleBookmark(article.id)}
          onRead={(progress) => void wellness.saveProgress(article.id, progress)}
        />
      )}
      <div ref={page} className={styles.page} hidden={article !== null}>
        <PageHeader title="Wellness" note={`${wellnessGreeting(now)} How are you right now?`} />
        <WindDownBanner now={now} onRoutine={openRoutine} />
        <CheckInCard
          checkin={checkin}
          onChoose={(answer) => setCheckin((current) => ({ ...checkinOf(current, today), ...answer }))}
          onStart={start}
        />
        <TodayFigures today={wellness.today} mood={moodFor(wellness.mood) ?? null} />
        <CalmToolkit doneToday={wellness.today.by} onStart={start} />
        <ReminderPanels onEveningRoutine={openRoutine} />
        <Library
          states={wellness.articles}
          onOpen={(wanted) => {
            // Must be read while the library still shows, since hiding it takes away the focus and
            // the scroll height.
            keepPlace()
            setArticle(wanted)
          }}
          onBookmark={({ id }) => void wellness.toggleBookmark(id)}
        />
      </div>

      {overlay?.view === 'practice' && (
        <PracticePlayer
          key={overlay.practice.id}
          practice={overlay.practice}
          sound={settings.soundEnabled}
          canSaveGratitude={!wellness.hasVault || hasDiaryKey}
          onClose={leavePractice}
          onDone={(seconds, gratitude) => finish(overlay.practice, seconds, gratitude)}
        />
      )}
      <EveningRoutineDialog
        isOpen={overlay?.view === 'routine'}
        onClose={() => setOverlay(null)}
        breathed={wellness.today.breathed}
        onReview={() => void navigate('/diary?new=evening&from=winddown')}
        onBreathe={() =>
          setOverlay({ view: 'practice', practice: wellnessPractices['478'], fromRoutine: true })
        }
      />
    </>
  )
}
