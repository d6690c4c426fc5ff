import { Link } from 'react-router-dom'
import { ArrowRight } from '@/ui/icons/icons.tsx'
import styles from './LinkAway.module.css'

/** In a card's head: to the page that has all of it. */
export const LinkAway = ({ to, children }: { readonly to: string; readonly children: string }) => (
  <Link to={to} className={`row hint ${styles.link}`}>
    {children} <ArrowRight size={14} />
  </Link>
)
