import type { Bounds } from '../../Shell.ts'
import type { XConnection } from './XConnection.ts'

const contains = (area: Bounds, { x, y }: { readonly x: number; readonly y: number }) =>
  x >= area.x && x < area.x + area.width && y >= area.y && y < area.y + area.height

export function intersect(a: Bounds, b: Bounds): Bounds {
  const x = Math.max(a.x, b.x)
  const y = Math.max(a.y, b.y)
  return {
    x,
    y,
    width: Math.min(a.x + a.width, b.x + b.width) - x,
    height: Math.min(a.y + a.height, b.y + b.height) - y,
  }
}

export async function findWorkArea(connection: XConnection, near: 'primary' | 'pointer'): Promise<Bounds> {
  const screens = await connection.screens()
  const pointer = near === 'pointer' ? await connection.pointer() : null
  const screen = (pointer && screens.find((area) => contains(area, pointer))) ?? screens[0]!
  const [x, y, width, height] = await connection.numbers(connection.root, '_NET_WORKAREA')
  if (x === undefined || y === undefined || !width || !height) return screen
  // The desktop reports one area over all screens.
  const free = intersect(screen, { x, y, width, height })
  return free.width > 0 && free.height > 0 ? free : screen
}
