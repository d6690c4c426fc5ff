/** Moments that one part of the page announces and another answers. Listeners run during the call. */
const fire = (name: string, detail?: unknown): void => {
  window.dispatchEvent(new CustomEvent(name, { detail }))
}

export const startTour = (): void => fire('pellmora:tour-start')
/** With what is stored now about the welcome and the tour. */
export const announceOnboarding = (state: object): void => fire('pellmora:onboarding-changed', state)
export const previewWelcome = (): void => fire('pellmora:welcome-preview')
export const previewArrival = (): void => fire('pellmora:arrival-preview')
/** True while something points at the sidebar, so that it opens out. */
export const setSidebarPeek = (on?: boolean): void => fire('pellmora:sidebar-peek', on === true)
