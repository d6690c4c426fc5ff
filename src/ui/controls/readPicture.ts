export const unreadablePicture = 'That file could not be read as a picture.'

/** A picked file, ready to be drawn. Fails with a sentence to show. */
export async function readPicture(file: File): Promise<HTMLImageElement> {
  const address = URL.createObjectURL(file)
  try {
    const image = new Image()
    image.src = address
    await image.decode()
    if (image.naturalWidth > 0 && image.naturalHeight > 0) return image
  } catch {
    // Said below, as for a picture without a size.
  } finally {
    URL.revokeObjectURL(address)
  }
  throw new Error(unreadablePicture)
}
