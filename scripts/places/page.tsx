/*
 * Draws one of two fixed scenes in React, waits until it yields a picture, and returns a cropped
 * JPEG as base64. The caller reaches photograph through window and needs a root element in the
 * document before this script runs.
 */
import { Fragment, type ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { plantStatus, speciesGrowMs } from '../../src/garden/model/growth.ts'
import { createGardenPlay } from '../../src/garden/page/gardenPlay.ts'
import { GardenScene } from '../../src/garden/page/scene/GardenScene.tsx'
import { RoomScene } from '../../src/garden/room/scene/RoomScene.tsx'
import type { CaptureRef } from '../../src/garden/scene/SceneCapture.tsx'

/**
 * One moment serves the plant's timestamps and its status, so no time passes between watering and
 * drawing.
 */
const now = new Date()
const nothing = () => undefined

const sunflower = {
  id: 'starter-sunflower',
  species: 'sunflower',
  x: 1,
  z: 1,
  planted_at: now.toISOString(),
  watered_at: now.toISOString(),
  last_tick: now.toISOString(),
  growth_ms: speciesGrowMs('sunflower') * 0.2,
  bloomed_at: null,
  gathered: 0,
}
/** In the proportion of a card, and sharp on one of 630 pixels at twice the density. */
const [width, height] = [1260, 540]
/** The part of the scene that a card shows, as shares of its width and height. */
const crops = {
  garden: { left: 0.16, top: 0.08, size: 0.72 },
  room: { left: 0.08, top: 0.07, size: 0.88 },
}

const cactus = {
  id: 'starter-cactus',
  item_id: 'room-cactus',
  placed: 1,
  x: 1,
  z: 4,
  rot: 0,
  created_at: '',
  updated_at: null,
} as const

/**
 * Each entry builds its scene around the ref it is given, through which photograph later asks for
 * the picture.
 */
const scenes: Readonly<Record<'room' | 'garden', (captureRef: CaptureRef) => ReactNode>> = {
  garden: (captureRef) => (
    <GardenScene
      play={createGardenPlay()}
      views={[{ plant: sunflower, status: plantStatus(sunflower, now) }]}
      blocks={[{ bx: 0, bz: 0 }]}
      sites={[]}
      hour="day"
      captureRef={captureRef}
    />
  ),
  room: (captureRef) => (
    <RoomScene
      rows={[cactus]}
      expanded={false}
      hour="day"
      accent=""
      mode="idle"
      ghost={null}
      selectedId={null}
      onFloorMove={nothing}
      onFloorClick={nothing}
      onPick={nothing}
      captureRef={captureRef}
    />
  ),
}

async function cropped(picture: string, { left, top, size }: (typeof crops)['room']): Promise<string> {
  const image = new Image()
  image.src = picture
  // Until the image is decoded, its natural size cannot be relied on and there may be nothing to
  // draw.
  await image.decode()
  const { naturalWidth: across, naturalHeight: down } = image
  const canvas = new OffscreenCanvas(width, height)
  const pen = canvas.getContext('2d')!
  pen.imageSmoothingQuality = 'high'
  // One share serves both sides, so the shape stays true only for a picture of 7 to 3, like the
  // canvas. From 1890 by 810, the garden takes 1360.8 by 583.2, starting at 302.4 and 64.8.
  pen.drawImage(image, left * across, top * down, size * across, size * down, 0, 0, width, height)
  const file = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.86 })
  const bytes = new Uint8Array(await file.arrayBuffer())
  // btoa accepts only characters up to 255, so each byte becomes one character.
  return btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''))
}

const root = createRoot(document.getElementById('root')!)

const places = {
  /** The bytes of a JPEG file in base64. */
  async photograph(name: keyof typeof scenes): Promise<string> {
    // A fresh ref for each call keeps a former scene from supplying the picture.
    const capture: CaptureRef = { current: null }
    root.render(<Fragment key={name}>{scenes[name](capture)}</Fragment>)
    for (;;) {
      // The first frames are drawn before everything has found its place.
      await new Promise((resolve) => setTimeout(resolve, 3000))
      const picture = capture.current?.()
      if (picture) return cropped(picture, crops[name])
    }
  },
}
export type Places = typeof places
Object.assign(window, { places })
