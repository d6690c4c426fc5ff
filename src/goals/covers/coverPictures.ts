import { useEffect, useState } from 'react'
import { goalService } from '../goalService.ts'
import { coverMark, isCoverMark } from './coverPresets.ts'

/** By their marks. A picture crosses from the store once, however often its goal is read. */
const pictures = new Map<string, Promise<string | null>>()

function readPicture(goalId: string, mark: string): Promise<string | null> {
  const known = pictures.get(mark)
  if (known) return known
  const reading = goalService.getCover(goalId)
  pictures.set(mark, reading)
  // One that could not be read is asked for again.
  reading.catch(() => pictures.delete(mark))
  return reading
}

/** The stored cover itself in place of its mark; undefined while it is read. */
export function useWholeCover(goalId: string | undefined, cover: string | null | undefined) {
  const mark = isCoverMark(cover) ? cover : null
  const [read, setRead] = useState<{ readonly mark: string; readonly cover: string | null } | null>(null)

  useEffect(() => {
    // What has just been chosen is here already when its goal comes back from the store.
    if (cover && !mark) pictures.set(coverMark(cover), Promise.resolve(cover))
    if (!mark || !goalId) return
    let isCurrent = true
    readPicture(goalId, mark).then(
      (whole) => {
        if (isCurrent) setRead({ mark, cover: whole })
      },
      (error: unknown) => console.warn('A cover could not be read:', error),
    )
    return () => {
      isCurrent = false
    }
  }, [goalId, cover, mark])

  if (!mark) return cover
  return read?.mark === mark ? read.cover : undefined
}
