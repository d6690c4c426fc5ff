/*
 * Draws the places where a new block of land could go and lets the player pick one. Each plot has
 * an unseen ground plane that notices the pointer, and a sign that takes the click. The markings
 * appear while the shop is open, while the plot is chosen, or while the pointer is on the ground
 * or the sign. A click on the sign goes to `play`, and the choice comes back through the store as
 * the highlighted plot.
 */
import { useMemo, useState } from 'react'
import { box } from '../../scene/shapes/box.ts'
import { useCursor } from './useCursor.ts'
import { useStore } from 'zustand'
import { landBlockSize, type LandSite } from '../../model/land.ts'
import { isDragGesture } from '../../scene/camera/isDragGesture.ts'
import { litMaterial } from '../../scene/shapes/materials.ts'
import { merged, type Shape } from '../../scene/shapes/shapes.ts'
import { shared } from '../../scene/shapes/shared.ts'
import { TileHighlight } from '../../scene/TileHighlight.tsx'
import type { GardenPlay } from '../gardenPlay.ts'
import { wood } from './ground/woodTints.ts'

/**
 * Planes in three.js stand upright, facing z; this quarter turn lays them on the ground.
 */
const flat = [-Math.PI / 2, 0, 0] as const
const plotSide = 3.8
/**
 * Centres the plot in its block: with blocks of 4 tiles, 0.1 is left free on each side.
 */
const margin = (landBlockSize - plotSide) / 2

/**
 * One stake for each pairing of two x and two z values. They are measured from the block's corner,
 * so the mesh is placed at the corner and not in the middle.
 */
const stakes = (): Shape =>
  merged(
    [margin, landBlockSize - margin].flatMap((x) =>
      [margin, landBlockSize - margin].map((z) => box([0.07, 0.32, 0.07], wood.post, { p: [x, 0, z] })),
    ),
  )

/**
 * Post and board are separate shapes because the board has a material of its own, which glows when
 * pointed at or chosen.
 */
const signpost = (): Shape => box([0.08, 0.6, 0.08], wood.post)
const board = (): Shape =>
  merged([
    box([0.5, 0.27, 0.05], ['#d8b585', '#f3dcb4'], { p: [0, 0.36, 0.06] }),
    // A plus: more land.
    box([0.15, 0.036, 0.02], '#5f8f45', { p: [0, 0.478, 0.085], edge: 0.005 }),
    box([0.036, 0.15, 0.02], '#5f8f45', { p: [0, 0.421, 0.085], edge: 0.005 }),
  ])

type LandSitesProps = {
  readonly play: GardenPlay
  readonly sites: readonly LandSite[]
  readonly accent: string
  /** Of ground that nobody has chosen. */
  readonly pale: string
}

/**
 * Where the garden can grow, with a signpost for each place: all of them while the shop is open, otherwise the one
 * under the pointer. The rest of the time the lawn is a lawn.
 */
export function LandSites({ play, sites, accent, pale }: LandSitesProps) {
  const chosen = useStore(play.state, (state) => state.site)
  const isShopping = useStore(play.state, (state) => state.tab === 'shop')
  return sites.map((site) => (
    <LandSitePlot
      key={`${site.bx},${site.bz}`}
      site={site}
      accent={accent}
      pale={pale}
      isShopping={isShopping}
      isChosen={chosen?.bx === site.bx && chosen.bz === site.bz}
      onChoose={() => play.chooseSite(site)}
    />
  ))
}

type LandSitePlotProps = {
  readonly site: LandSite
  readonly accent: string
  /** Of ground that nobody has chosen. */
  readonly pale: string
  readonly isShopping: boolean
  readonly isChosen: boolean
  readonly onChoose: () => void
}

function LandSitePlot({ site, accent, pale, isShopping, isChosen, onChoose }: LandSitePlotProps) {
  const { bx, bz, from } = site
  const [isOver, setIsOver] = useState(false)
  // Kept apart from isOver because the sign stands upright: a ray through it may meet the ground
  // outside this block, and the sign would vanish under the pointer.
  const [isPointed, setIsPointed] = useState(false)
  // Follows the sign alone, since a click on the ground plane chooses nothing.
  useCursor(isPointed)
  const [x, z] = [bx * landBlockSize, bz * landBlockSize]
  const half = landBlockSize / 2
  // Puts the sign 0.35 inside the block's edge when the neighbour is one block away.
  const inset = half - 0.35
  // Points from this site to the block it would grow from. Site 1,0 next to block 0,0 gives x = -1
  // and z = 0; with blocks of 4 the sign then stands at x = 4 + 2 - 1.65 = 4.35, beside the land
  // already owned, and is turned a quarter to face along x.
  const towards = { x: from.bx - bx, z: from.bz - bz }
  // No shape depends on the site, so the list of dependencies is empty and all plots use the same
  // three names.
  const shapes = useMemo(
    () => ({
      stakes: shared('stakes', stakes),
      signpost: shared('signpost', signpost),
      board: shared('sign board', board),
    }),
    [],
  )
  return (
    <>
      {/* What is not visible still meets the pointer. */}
      <mesh
        visible={false}
        position={[x + half, 0, z + half]}
        rotation={flat}
        onPointerOver={() => setIsOver(true)}
        onPointerOut={() => setIsOver(false)}
      >
        <planeGeometry args={[landBlockSize, landBlockSize]} />
      </mesh>
      {(isShopping || isChosen || isOver || isPointed) && (
        <>
          <TileHighlight
            x={x + margin}
            z={z + margin}
            w={plotSide}
            d={plotSide}
            y={0.02}
            inset={0}
            color={isChosen ? accent : pale}
            opacity={isChosen ? 0.4 : 0.22}
          />
          <mesh
            position={[x, 0, z]}
            geometry={shapes.stakes}
            material={litMaterial()}
            castShadow
            dispose={null}
          />
          <group
            position={[x + half + towards.x * inset, 0, z + half + towards.z * inset]}
            rotation={[0, towards.x === 0 ? 0 : Math.PI / 2, 0]}
          >
            <mesh
              visible={false}
              position={[0, 0.35, 0.04]}
              onPointerOver={() => setIsPointed(true)}
              onPointerOut={() => setIsPointed(false)}
              onClick={(event) => {
                // Keeps the click from also reaching a soil tile or a plant behind the sign.
                event.stopPropagation()
                if (!isDragGesture(event)) onChoose()
              }}
            >
              <boxGeometry args={[0.56, 0.7, 0.16]} />
            </mesh>
            <mesh geometry={shapes.signpost} material={litMaterial()} castShadow dispose={null} />
            {isChosen && (
              <mesh position={[0, 0.495, 0.055]}>
                <boxGeometry args={[0.58, 0.35, 0.04]} />
                <meshStandardMaterial color={accent} emissive={accent} emissiveIntensity={0.4} />
              </mesh>
            )}
            <mesh geometry={shapes.board} castShadow dispose={null}>
              <meshStandardMaterial
                vertexColors
                roughness={0.8}
                emissive="#fff0cc"
                emissiveIntensity={isChosen || isPointed ? 0.3 : 0}
              />
            </mesh>
          </group>
        </>
      )}
    </>
  )
}
