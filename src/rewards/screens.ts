export const screens = {
}
