/*
 * Shows the file dialogs of the desktop portal and turns the choice into a local path. The method
 * call answers only with the path of a request; the choice follows as a signal from that path.
 * Listening therefore starts before the call, and answers are collected by path until the right
 * one is known. A cancelled dialog gives null.
 */
import { basename, dirname } from 'node:path'
import { fileURLToPath } from 'node:url'
import { Variant } from '@jellybrick/dbus-next'
import { askWithExtension } from '../../fileNames.ts'
import type { FileFilter, OpenRequest, SaveRequest } from '../../Shell.ts'
import { call, onSignal } from './sessionBus.ts'

const chooser = {
  destination: 'org.freedesktop.portal.Desktop',
  path: '/org/freedesktop/portal/desktop',
  interface: 'org.freedesktop.portal.FileChooser',
}

/**
 * Marks a filter's text as a glob pattern rather than a MIME type.
 */
const GLOB = 0

/**
 * The portal takes the folder as bytes that end with a zero byte, not as a string.
 */
const folderOption = (folder: string) => ({ current_folder: new Variant('ay', Buffer.from(`${folder}\0`)) })

const filterOption = (filters: readonly FileFilter[]) => ({
  filters: new Variant(
    'a(sa(us))',
    filters.map(({ name, extensions }) => [
      name,
      extensions.map((extension) => [GLOB, extension === '*' ? '*' : `*.${extension}`]),
    ]),
  ),
})

type Response = [code: number, results: Readonly<Record<string, Variant>>]

/** Whether the desktop has file dialogs of its own. */
export const hasPortal = (): Promise<boolean> =>
  call(
    { ...chooser, interface: 'org.freedesktop.DBus.Properties' },
    'Get',
    'ss',
    chooser.interface,
    'version',
  ).then(
    () => true,
    () => false,
  )

/** `parent` names the window that it belongs to. */
async function ask(
  method: 'OpenFile' | 'SaveFile',
  parent: string,
  options: Readonly<Record<string, Variant>>,
): Promise<string | null> {
  // Answers to other requests can land here as well, so each is kept under its own path.
  const answers = new Map<string, Response>()
  let hear = (_request: string) => {}
  // The answer can be there before the call has told by which name it comes.
  const stop = await onSignal<Response>(
    'org.freedesktop.portal.Request',
    'Response',
    (request, ...response) => {
      answers.set(request, response)
      hear(request)
    },
  )
  try {
    const [request] = await call<[string]>(chooser, method, 'ssa{sv}', parent, 'Pellmora', options)
    // Nothing is awaited between this check and the new listener, so no answer can slip through in
    // between.
    if (!answers.has(request))
      await new Promise<void>((resolve) => {
        hear = (answered) => answered === request && resolve()
      })
    const [code, results] = answers.get(request)!
    // Code 0 means that the user chose; other codes lead to null.
    const [address] = (code === 0 && (results.uris?.value as string[] | undefined)) || []
    return address ? fileURLToPath(address) : null
  } finally {
    // Runs after a failed call too, or listeners would pile up on the shared connection.
    stop()
  }
}

export const askOpenPath = ({ folder, filters }: OpenRequest, parent: string): Promise<string | null> =>
  ask('OpenFile', parent, { ...folderOption(folder), ...filterOption(filters) })

export const askSavePath = (request: SaveRequest, parent: string): Promise<string | null> =>
  askWithExtension(request, (path) =>
    ask('SaveFile', parent, {
      current_name: new Variant('s', basename(path)),
      ...folderOption(dirname(path)),
      ...filterOption(request.filters),
    }),
  )
