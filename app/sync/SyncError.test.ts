import { expect, test } from 'vitest'
import { mapCloudError, SyncError } from './SyncError.ts'

test.each([
  [new TypeError('fetch failed'), 'offline'],
  [{ status: 0 }, 'offline'],
  [{ message: 'network down, jwt expired' }, 'offline'],
  ['getaddrinfo ENOTFOUND', 'offline'],
  [{ status: 401 }, 'auth'],
  [{ status: 400, code: 'PGRST303' }, 'auth'],
  [{ message: 'JWT expired' }, 'auth'],
  [{ status: 503, message: '' }, 'unreachable'],
  [{ statusCode: 540 }, 'unreachable'],
  [{ message: '<!DOCTYPE html><title>Sorry</title>' }, 'unreachable'],
  [{ message: 'null value in column "id"', code: '23502', status: 400 }, 'other'],
  [{}, 'other'],
  [null, 'other'],
])('%j means %s', (thrown, code) => {
  expect(mapCloudError(thrown).code).toBe(code)
})

test('the user reads words of ours, never those of the backend', () => {
  const error = mapCloudError({
    message: 'value too long',
    details: 'Failing row contains (my secret)',
    code: '22001',
  })
  expect(error).toMatchObject({
    backendCode: '22001',
    raw: 'value too long Failing row contains (my secret)',
  })
  expect(error.message).toBe('Sync ran into a problem. Your data is safe on this PC; we will try again.')
  const own = new SyncError('auth', 'Not signed in.')
  expect(mapCloudError(own)).toBe(own)
})
