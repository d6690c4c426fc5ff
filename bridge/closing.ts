/**
 * Sent to a page whose window is about to go, after it had its time to save. The page cancels it when it still holds words
 * that are nowhere else; the window then stays.
 */
export const closeEvent = 'pellmora:close'
