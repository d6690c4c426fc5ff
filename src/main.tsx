import { StrictMode, type ComponentType } from 'react'
import { createRoot } from 'react-dom/client'
import { isCaptureView, isMiniView, restoredValuesAtStart, storeTroubleAtStart } from '@/platform/index.ts'
import { tellCutPastes } from '@/ui/controls/tellCutPastes.ts'
import { keepKeysFromMouse } from '@/ui/dialogs/keysAfterMouse.ts'
import { ignoreSecondPresses } from '@/ui/dialogs/secondPress.ts'
import { restWhileHidden } from '@/ui/page/restWhileHidden.ts'
import { keepUndoAtCaret } from '@/ui/page/undoAtCaret.ts'
import '@/ui/theme/tokens.css'
import '@/ui/theme/base.css'
import '@/ui/theme/looks.css'

/** Every window loads this one page; its address says which of them it is. */
async function loadView(): Promise<ComponentType> {
  if (isMiniView()) return (await import('@/frame/windows/MiniTimerWindow.tsx')).MiniTimerWindow
  if (isCaptureView()) return (await import('@/frame/windows/CaptureWindow.tsx')).CaptureWindow
  // Only `npm run dev` and `npm run shots` have the galleries.
  if (import.meta.env.MODE !== 'production') {
    const view = new URLSearchParams(location.search).get('view')
    if (view === 'gallery') return (await import('@/ui/gallery/Gallery.tsx')).Gallery
    if (view === 'drawings') return (await import('@/frame/gallery/DrawingSheet.tsx')).DrawingSheet
    if (view === 'plants') return (await import('@/garden/scene/gallery/PlantSheet.tsx')).PlantSheet
  }
  const restored = restoredValuesAtStart()
  // Before any feature reads its values.
  if (restored)
    await import('@/store/backup.ts').then(({ takeRestoredValues }) => takeRestoredValues(restored))
  const [{ App }, trouble] = await Promise.all([import('@/frame/App.tsx'), storeTroubleAtStart()])
  if (!trouble) return App
  const { ClosedData } = await import('@/frame/recovery/ClosedData.tsx')
  return () => <ClosedData trouble={trouble} />
}

restWhileHidden()
ignoreSecondPresses(window)
keepKeysFromMouse(window)
keepUndoAtCaret(window)
tellCutPastes(window)

// Loaded before the first drawing: a loading boundary would hold the window back for the 300 ms that React leaves
// between a fallback and what replaces it.
void loadView().then((View) =>
  createRoot(document.getElementById('root')!).render(
    <StrictMode>
      <View />
    </StrictMode>,
  ),
)
