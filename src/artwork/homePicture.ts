/** The address of one of the home page's drawings. */
export const homePicture = (name: string) => `/static/home/${name}.png`
