import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { contentSecurityPolicy, PAGE_ORIGIN, readPageFile } from './pageFiles.ts'

let root: string
let pages: string

beforeAll(() => {
  root = mkdtempSync(join(tmpdir(), 'pellmora-pages-'))
  pages = join(root, 'dist')
  mkdirSync(pages)
  mkdirSync(join(root, 'dist-evil'))
  writeFileSync(join(root, 'dist-evil', 'x.js'), 'secret')
  writeFileSync(join(pages, 'index.html'), '<script>theme()</script>')
  writeFileSync(join(pages, 'rain drops.mp3'), '0123456789')
  symlinkSync(join(root, 'dist-evil', 'x.js'), join(pages, 'link.js'))
})
afterAll(() => rmSync(root, { recursive: true, force: true }))

const read = (path: string, range?: string) => readPageFile(pages, PAGE_ORIGIN + path, range)

test.each([
  '/..%2Fdist-evil%2Fx.js',
  '/%2e%2e/dist-evil/x.js',
  '/link.js',
  '/missing.js',
  '/%ff',
  '/assets%2F..%2F..',
])('%s is not served', async (path) => {
  expect((await read(path)).status).toBe(404)
})

test('the page allows its own inline script and no other', async () => {
  const { headers } = await read('/')
  expect(headers['content-security-policy']).toMatch(/script-src 'self' 'sha256-[\w+/]{43}='(;|$)/)
})

test('the page may load nothing from the network', () => {
  const sources = contentSecurityPolicy('')
    .split('; ')
    .flatMap((rule) => rule.split(' ').slice(1))
  expect(new Set(sources)).toEqual(new Set(["'self'", "'none'", "'unsafe-inline'", 'data:', 'blob:']))
})

test('a script is allowed as the browser reads it, whatever ends its lines', () => {
  const page = '<script>one()\ntwo()</script>'
  expect(contentSecurityPolicy(page.replace('\n', '\r\n'))).toBe(contentSecurityPolicy(page))
})

test.each([
  ['bytes=2-4', 206, '234', 'bytes 2-4/10'],
  ['bytes=7-', 206, '789', 'bytes 7-9/10'],
  ['bytes=8-99', 206, '89', 'bytes 8-9/10'],
  ['bytes=10-', 416, '', 'bytes */10'],
])('sound is served in parts: %s', async (range, status, body, contentRange) => {
  const part = await read('/rain%20drops.mp3', range)
  expect([part.status, part.body.toString(), part.headers['content-range']]).toEqual([
    status,
    body,
    contentRange,
  ])
})
