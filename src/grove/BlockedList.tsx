export const BlockedList = () => <span>Nobody is blocked.</span>
