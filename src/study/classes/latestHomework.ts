/** Where the device keeps for some minutes which homework the home page announces. */
export const latestHomeworkKey = (userid: number | string) => `student-latest-homework:${userid}`
