/** Some endpoints answer with an object, others with the same object as JSON text. */
export const decodeResponsePayload = <Data>(data: Data | string): Data => typeof data === 'string' ? JSON.parse(data) as Data : data
