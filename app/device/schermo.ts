/** A phone, whichever way it is held: its screen is too small for a chart. */
export const suTelefono = () => Math.min(screen.width, screen.height) < 600
