import { storage } from '@/core/services'
import { forgetAnswer } from '@/core/storage/remember'

/** Where the device keeps for some minutes which homework the home page announces. */
export const latestHomeworkKey = (userid: number | string) => `student-latest-homework:${userid}`

/** The children's tasks, names or classes may have changed. */
export const forgetLatestHomework = (userid: number | string) => forgetAnswer(storage, latestHomeworkKey(userid))
