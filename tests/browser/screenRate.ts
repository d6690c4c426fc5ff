import { promisify } from 'node:util'
import x11, { type XScreens } from 'x11'

/** A virtual screen has no rate of its own, and the browser would then draw 60 pictures a second. */
export async function setScreenRate(display: string, picturesPerSecond: number): Promise<void> {
  const { client, screen } = await promisify(x11.createClient)({ display })
  const { root, pixel_width: width, pixel_height: height } = screen[0]!
  const screens = await new Promise<XScreens>((resolve, reject) =>
    client.require('randr', (error, found) => (error ? reject(error) : resolve(found))),
  )
  const { crtcs, outputs } = await promisify(screens.GetScreenResources)(root)
  const mode = await promisify(screens.CreateMode)(root, {
    name: 'calm',
    width,
    height,
    h_total: width,
    v_total: height,
    dot_clock: width * height * picturesPerSecond,
  })
  screens.AddOutputMode(outputs[0]!, mode)
  await promisify(screens.SetCrtcConfig)(crtcs[0]!, 0, 0, 0, 0, mode, 1, outputs)
  client.terminate()
}
