import type { PagePort } from './pagePort.ts'

export const guardChannels = { openAddress: 'shell:open-address', closeNow: 'shell:close-now' } as const

type NavigateEvent = Event & {
  readonly navigationType: string
  readonly destination: { readonly sameDocument: boolean }
}

/** Keeps the window on the application's page, and the application open until typed text is saved. */
export function guardPage(port: PagePort): void {
  const openOutside = (address: string) => port.post(guardChannels.openAddress, address)

  window.open = (address) => {
    if (address) openOutside(new URL(address, location.href).href)
    return null
  }

  window.addEventListener('click', (event) => {
    const link = event.target instanceof Element ? event.target.closest('a') : null
    if (!link?.href || event.defaultPrevented || link.download) return
    if (link.origin === location.origin && link.target !== '_blank') return
    event.preventDefault()
    openOutside(link.href)
  })

  // A file dropped beside a drop target would otherwise take the application's place.
  for (const type of ['dragover', 'drop'] as const)
    window.addEventListener(type, (event) => {
      if (!event.defaultPrevented && event.dataTransfer?.types.includes('Files')) event.preventDefault()
    })

  // Refusing to unload tells the main process that the user closes the window; it then asks again in its own time.
  let mayUnload = false
  port.listen(guardChannels.closeNow, () => (mayUnload = true))
  const { navigation } = window as unknown as { navigation: EventTarget }
  navigation.addEventListener('navigate', (event) => {
    const { navigationType, destination } = event as NavigateEvent
    if (navigationType === 'reload') mayUnload = true
    else if (!destination.sameDocument) event.preventDefault()
  })
  window.addEventListener('beforeunload', (event) => {
    if (!mayUnload) event.preventDefault()
  })
}
