/*
 * Checks what the shop finds for an id and the sums about saving up, using the prices of the
 * actual catalogue.
 */
import { expect, test } from 'vitest'
import { daysToAfford, savingsTarget } from './savings.ts'
import { findShopItem, shopCatalogue } from './shop.ts'

test.each([
  ['streak-freeze', { price: 45, available: true }],
  ['garden-lavender', { name: 'Lavender patch', price: 80, garden: true, species: 'lavender' }],
  ['garden-tulip', { name: 'Tulip seeds', where: 'Cozy garden', garden: true, kind: 'seed' }],
  ['garden-land-1', { available: true, garden: true, kind: 'land', n: 1 }],
  ['garden-land-3', { available: false }],
  ['room-desk', { price: 180, where: 'Cozy room', available: true, room: true }],
])('%s is for sale as %o', (id, expected) => {
  expect(findShopItem(id)).toMatchObject(expected)
})

test('what is given, comes later or does not exist cannot be bought', () => {
  // An id such as 'toString' would match an inherited member if items were looked up as keys of a
  // plain object. Both a missing item and one that isn't available pass.
  for (const id of ['stickers-cats', 'room-cactus', 'vase:tulip', 'toString', '']) {
    expect(findShopItem(id)?.available, id).toBeFalsy()
  }
})

test('savings go to the cheapest thing out of reach', () => {
  // 60 missing coins at 25 a day make 2.4, rounded up to 3 days. A pace of 0 gives no estimate,
  // unless nothing is missing.
  expect([daysToAfford(100, 40, 25), daysToAfford(100, 40, 0), daysToAfford(100, 120, 0)]).toEqual([
    3,
    undefined,
    0,
  ])
  // 35 of 40 coins is 0.875; the sunflower at 30 is already within reach.
  expect(savingsTarget(shopCatalogue, 35, 5)).toMatchObject({
    item: { id: 'room-plant' },
    ratio: 0.875,
    days: 1,
  })
  expect(savingsTarget(shopCatalogue, -10)).toMatchObject({ item: { id: 'garden-sunflower' }, ratio: 0 })
  // The dearest item costs exactly 1200, and an equal balance counts as reached.
  expect(savingsTarget(shopCatalogue, 1200)).toBeUndefined()
})
