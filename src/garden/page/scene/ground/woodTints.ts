export const wood = {
  bed: ['#8a5a38', '#c08a58'],
  post: ['#7c4f31', '#b58052'],
  fence: ['#ecdcc2', '#fffaf0'],
} as const
