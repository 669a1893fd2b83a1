/** A short walk through the planner. A build without one has no video. */
export const videoAddress: string = import.meta.env.VITE_PLANNER_VIDEO || ''
