import type { GardenStatus } from '@/garden/gardenService.ts'
import type { SavingsTarget } from '@/garden/shop/savings.ts'
import { Sparkles } from '@/ui/icons/icons.tsx'
import { PageSection } from '../PageSection.tsx'
import { gardenWords, roomWords } from './gardenWords.ts'
import { PlaceCard } from './PlaceCard.tsx'
import styles from './PlacesCard.module.css'

type Place = {
  readonly picture: string | null
  readonly goal: SavingsTarget | undefined
}
type PlacesCardProps = {
  readonly balance: number
  readonly room: Place & { readonly placed: number }
  readonly garden: Place & { readonly status: GardenStatus | undefined }
  /** A focus session is running. */
  readonly focusing: boolean
  /** Quiet hours. */
  readonly quiet: boolean
  readonly onOpenRoom: () => void
  readonly onOpenGarden: () => void
}

export const PlacesCard = ({
  balance,
  room,
  garden,
  focusing,
  quiet,
  onOpenRoom,
  onOpenGarden,
}: PlacesCardProps) => (
  <PageSection
    label="Your places"
    icon={Sparkles}
    title="Your places"
    note="Spend your coins slowly, somewhere calm"
  >
    <div className={styles.places}>
      <PlaceCard
        kind="room"
        title="Your cozy room"
        picture={room.picture}
        status={roomWords(room.placed)}
        goal={room.goal}
        balance={balance}
        dot={false}
        buttonText="Open your room"
        onOpen={onOpenRoom}
      />
      <PlaceCard
        kind="garden"
        title="Your cozy garden"
        picture={garden.picture}
        status={gardenWords(garden.status)}
        goal={garden.goal}
        balance={balance}
        dot={garden.status?.waiting === true && !focusing && !quiet}
        buttonText="Visit your garden"
        onOpen={onOpenGarden}
      />
    </div>
  </PageSection>
)
