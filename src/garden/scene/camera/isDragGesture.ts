/** Whether a click only ended a drag of the camera. `delta` is how far the pointer went since it was pressed, in pixels. */
export const isDragGesture = ({ delta }: { readonly delta: number }): boolean => delta > 5
