/** Applies an answer if it is still wanted. Without an answer the page keeps what it shows. */
export async function settle<Answer>(request: Promise<Answer>, wanted: () => boolean, apply: (answer: Answer) => void): Promise<void> {
  const answer = await request.catch(() => undefined)
  if (answer !== undefined && wanted()) apply(answer)
}
