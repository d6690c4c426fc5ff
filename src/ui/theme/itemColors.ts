/** The eight colours that items carry; set as `data-hue` they give `--hue`, `--hue-fill`, `--hue-border`, `--hue-text`. */
export const itemColors = ['blue', 'teal', 'green', 'amber', 'coral', 'rose', 'violet', 'slate'] as const
export type ItemColor = (typeof itemColors)[number]
