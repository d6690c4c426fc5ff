const largestText = 300 * 1024
const side = 256

/** Photos travel with the profile, so a large one would fill page storage and every sync. */
export const isLargePhoto = (photo: string | null | undefined): photo is string =>
  typeof photo === 'string' && photo.startsWith('data:image/') && photo.length > largestText

/** The middle square of a picture as a JPEG. Fails when it cannot be read as one. */
export async function squarePhoto(source: string, pixels: number, quality: number): Promise<string> {
  const image = new Image()
  image.src = source
  await image.decode()
  const crop = Math.min(image.naturalWidth, image.naturalHeight) || 1
  const canvas = document.createElement('canvas')
  canvas.width = pixels
  canvas.height = pixels
  const drawing = canvas.getContext('2d')
  if (!drawing) throw new Error('Nothing can be drawn here.')
  const left = (image.naturalWidth - crop) / 2
  const top = (image.naturalHeight - crop) / 2
  // A JPEG knows no transparency and would make it black.
  drawing.fillStyle = 'white'
  drawing.fillRect(0, 0, pixels, pixels)
  drawing.drawImage(image, left, top, crop, crop, 0, 0, pixels, pixels)
  return canvas.toDataURL('image/jpeg', quality)
}

/** The photo itself when it cannot be drawn. */
export const shrinkPhoto = async (photo: string): Promise<string> =>
  isLargePhoto(photo) ? squarePhoto(photo, side, 0.85).catch(() => photo) : photo
