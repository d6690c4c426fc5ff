export * from './header/HeaderBar.tsx'
