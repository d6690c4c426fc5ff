const kilobyte = 1024
const megabyte = kilobyte * kilobyte

/** "50 KB", "5.0 MB" */
export const sizeText = (bytes: number): string =>
  bytes / megabyte < 0.1
    ? `${Math.max(1, Math.round(bytes / kilobyte))} KB`
    : `${(bytes / megabyte).toFixed(1)} MB`
