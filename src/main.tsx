import { lazy, StrictMode, Suspense } from 'react'
import { createRoot } from 'react-dom/client'
import { isCaptureView, isMiniView } from '@/platform/index.ts'
import '@/ui/tokens.css'
import '@/ui/base.css'

const App = lazy(() => import('@/frame/App.tsx').then((m) => ({ default: m.App })))
const MiniTimerWindow = lazy(() =>
  import('@/frame/MiniTimerWindow.tsx').then((m) => ({ default: m.MiniTimerWindow })),
)
const CaptureWindow = lazy(() =>
  import('@/frame/CaptureWindow.tsx').then((m) => ({ default: m.CaptureWindow })),
)
const Gallery = lazy(() => import('@/ui/gallery/Gallery.tsx').then((m) => ({ default: m.Gallery })))

/** Every window loads this one page; its address says which of them it is. */
function Root() {
  if (isMiniView()) return <MiniTimerWindow />
  if (isCaptureView()) return <CaptureWindow />
  if (new URLSearchParams(location.search).get('view') === 'gallery') return <Gallery />
  return <App />
}

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <Suspense fallback={null}>
      <Root />
    </Suspense>
  </StrictMode>,
)
