/** Whether the key of a protected diary is at hand. There is no lock screen yet that could ask for the PIN. */
export const isVaultUnlocked = (): boolean => false
