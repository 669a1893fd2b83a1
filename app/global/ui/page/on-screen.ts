/** Whether any part of an element at this position is on the screen. */
export const isOnScreen = ({ top, bottom }: DOMRect): boolean => bottom > 0 && top < innerHeight
