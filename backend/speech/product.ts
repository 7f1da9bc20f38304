/** How much two stretches of sound, or of weights, have in common. Four sums at once take half as long as one, so `length` must be a multiple of four. */
export function product(one: Float32Array, at: number, other: Float32Array, from: number, length: number): number {
  let [a, b, c, d] = [0, 0, 0, 0]
  for (let i = 0; i < length; i += 4) {
    a += one[at + i] * other[from + i]
    b += one[at + i + 1] * other[from + i + 1]
    c += one[at + i + 2] * other[from + i + 2]
    d += one[at + i + 3] * other[from + i + 3]
  }
  return a + b + c + d
}
