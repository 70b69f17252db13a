/** Every resource is drawn this large, in the canvas's own units. */
export const BOX_WIDTH = 220
export const BOX_HEIGHT = 80
/** Between the tops of new resources in a column. */
export const ROW = 160
