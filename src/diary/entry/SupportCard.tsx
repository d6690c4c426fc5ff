import { IconButton } from '@/ui/controls/Button.tsx'
import { Heart, X } from '@/ui/icons/icons.tsx'
import styles from './SupportCard.module.css'

/** Never stored, and never in the way of writing. */
export const SupportCard = ({ onHide }: { readonly onHide: () => void }) => (
  <aside className={styles.card}>
    <Heart size={20} />
    <div>
      <h3>It sounds like things are really heavy right now.</h3>
      <p>You don&apos;t have to carry this alone. Talking to someone can help, even a little.</p>
      <ul>
        <li>
          In the USA: the 988 Suicide &amp; Crisis Lifeline, free and around the clock. Call or text{' '}
          <b>988</b>, or call <b>1-800-273-8255</b>.
        </li>
        <li>
          Elsewhere:{' '}
          <a href="https://findahelpline.com" target="_blank" rel="noreferrer">
            findahelpline.com
          </a>{' '}
          lists free help lines by country.
        </li>
        <li>If you might act on these thoughts now, call your local emergency number.</li>
      </ul>
    </div>
    <IconButton label="Hide this" icon={X} size="sm" onClick={onHide} />
  </aside>
)
