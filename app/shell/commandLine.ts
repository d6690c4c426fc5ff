/** One line that starts a program, as shells and desktops read it. */
export const commandLine = (parts: readonly string[]): string =>
  parts
    .map((part) => (/^[\w./:=@+-]+$/.test(part) ? part : `"${part.replace(/["\\$`]/g, '\\$&')}"`))
    .join(' ')
