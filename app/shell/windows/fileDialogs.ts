import { basename, dirname } from 'node:path'
import koffi from 'koffi'
import { plainName } from '../fileNames.ts'
import type { FileFilter, OpenRequest, SaveRequest } from '../Shell.ts'
import { askingWindow } from './nativeWindow.ts'

const request = koffi.struct('FileRequest', {
  size: 'uint32_t',
  owner: 'uintptr_t',
  instance: 'uintptr_t',
  filter: 'void *',
  customFilter: 'void *',
  customFilterRoom: 'uint32_t',
  filterIndex: 'uint32_t',
  file: 'void *',
  fileRoom: 'uint32_t',
  fileTitle: 'void *',
  fileTitleRoom: 'uint32_t',
  folder: 'str16',
  title: 'str16',
  flags: 'uint32_t',
  fileOffset: 'uint16_t',
  extensionOffset: 'uint16_t',
  extension: 'str16',
  data: 'intptr_t',
  hook: 'void *',
  template: 'void *',
  reserved: 'void *',
  reservedToo: 'uint32_t',
  moreFlags: 'uint32_t',
})

const library = koffi.load('comdlg32.dll')
const askOpen = library.func('bool __stdcall GetOpenFileNameW(_Inout_ FileRequest *request)')
const askSave = library.func('bool __stdcall GetSaveFileNameW(_Inout_ FileRequest *request)')

/** The folder that the process works in stays; read-only files are not offered. */
const USUAL = 0x80000 | 0x8 | 0x4 | 0x800
const MUST_EXIST = 0x1000
const ASK_BEFORE_REPLACING = 0x2
const FILE_ROOM = 32_768

const wide = (text: string) => Buffer.from(text, 'utf16le')

/** Names and patterns take turns, each with a zero behind it. */
const filterText = (filters: readonly FileFilter[]) =>
  wide(
    filters
      .map(
        ({ name, extensions }) => `${name}\0${extensions.map((extension) => `*.${extension}`).join(';')}\0`,
      )
      .join('') + '\0',
  )

/** Runs on a thread of its own, so the application goes on meanwhile. */
function ask(
  dialog: typeof askOpen,
  flags: number,
  folder: string,
  name: string,
  filters: readonly FileFilter[],
): Promise<string | null> {
  const file = Buffer.alloc(FILE_ROOM * 2)
  // The dialog refuses to open with a name that Windows does not allow.
  wide(plainName(name)).copy(file, 0, 0, file.length - 2)
  const extension = filters[0]?.extensions.find((candidate) => candidate !== '*') ?? null
  const values = {
    size: koffi.sizeof(request),
    owner: askingWindow(),
    instance: 0,
    filter: filterText(filters),
    customFilter: null,
    customFilterRoom: 0,
    filterIndex: 1,
    file,
    fileRoom: FILE_ROOM,
    fileTitle: null,
    fileTitleRoom: 0,
    folder,
    title: 'Pellmora',
    flags: USUAL | flags,
    fileOffset: 0,
    extensionOffset: 0,
    extension,
    data: 0,
    hook: null,
    template: null,
    reserved: null,
    reservedToo: 0,
    moreFlags: 0,
  }
  return new Promise((resolve, reject) =>
    dialog.async(values, (error: Error | null, chosen: boolean) => {
      if (error) reject(error)
      else resolve(chosen ? (file.toString('utf16le').split('\0')[0] ?? null) : null)
    }),
  )
}

export const askOpenPath = ({ folder, filters }: OpenRequest): Promise<string | null> =>
  ask(askOpen, MUST_EXIST, folder, '', filters)

export const askSavePath = ({ defaultPath, filters }: SaveRequest): Promise<string | null> =>
  ask(askSave, ASK_BEFORE_REPLACING, dirname(defaultPath), basename(defaultPath), filters)
