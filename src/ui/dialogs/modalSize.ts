export const modalSizes = { sm: 420, md: 560, lg: 720 } as const
export type ModalSize = keyof typeof modalSizes

/** The size class of a dialog; wishes beyond the widest class keep their own maximum width. */
export function resolveModalSize(
  size?: string,
  maxWidth?: number | string,
): { readonly size: ModalSize; readonly style?: { readonly maxWidth: number | string } } {
  if (size === 'sm' || size === 'md' || size === 'lg') return { size }
  const wish = Number.parseInt(String(maxWidth), 10)
  if (!wish) return { size: 'md' }
  if (wish <= modalSizes.sm) return { size: 'sm' }
  if (wish <= modalSizes.md) return { size: 'md' }
  if (wish <= modalSizes.lg) return { size: 'lg' }
  return { size: 'lg', style: { maxWidth: maxWidth! } }
}
