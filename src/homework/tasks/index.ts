import { StorageDriver } from '@/core/storage/driver'
import { StorageService } from '@/core/storage/service'
import { windowStorage } from '@/platform/storage'
import { HomeworkGroupStore } from './groupStore'

/** Two windows may show the tasks of two children. */
export const homeworkGroups = new HomeworkGroupStore(new StorageService(new StorageDriver(windowStorage)))
