import { NavLink } from 'react-router-dom'
import { flatNavItems, navFooterItems } from './navigation.ts'
import styles from './Sidebar.module.css'

type SidebarProps = {
  readonly drawerOpen?: boolean
  readonly onDrawerChange?: (open: boolean) => void
}

export function Sidebar(_props: SidebarProps) {
  return (
    <nav className={styles.sidebar} aria-label="Main">
      {[...flatNavItems(), ...navFooterItems.slice(0, 3)].map((item) => (
        <NavLink
          key={item.id}
          to={item.to}
          end={item.end === true}
          className={styles.row!}
          title={item.label}
        >
          <item.icon size={18} />
        </NavLink>
      ))}
    </nav>
  )
}
