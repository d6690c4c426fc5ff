export const minuteMs = 60_000
export const hourMs = 60 * minuteMs
/** Days on which the clocks change are longer or shorter: for ages, not for dates. */
export const dayMs = 24 * hourMs
