/** A busy machine takes seconds for what a free one shows at once; components are given one by default. */
if (typeof document !== 'undefined')
  (await import('@testing-library/react')).configure({ asyncUtilTimeout: 10_000 })

export {}
