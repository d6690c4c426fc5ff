const largestText = 300 * 1024
const side = 256

/** Photos travel with the profile, so a large one would fill page storage and every sync. */
export const isLargePhoto = (photo: string | null | undefined): photo is string =>
  typeof photo === 'string' && photo.startsWith('data:image/') && photo.length > largestText

/** The middle square as a small JPEG; the photo itself when it cannot be drawn. */
export async function shrinkPhoto(photo: string): Promise<string> {
  if (!isLargePhoto(photo)) return photo
  try {
    const image = new Image()
    image.src = photo
    await image.decode()
    const crop = Math.min(image.naturalWidth, image.naturalHeight) || 1
    const canvas = document.createElement('canvas')
    canvas.width = side
    canvas.height = side
    const drawing = canvas.getContext('2d')
    if (!drawing) return photo
    const left = (image.naturalWidth - crop) / 2
    const top = (image.naturalHeight - crop) / 2
    drawing.drawImage(image, left, top, crop, crop, 0, 0, side, side)
    return canvas.toDataURL('image/jpeg', 0.85)
  } catch {
    return photo
  }
}
