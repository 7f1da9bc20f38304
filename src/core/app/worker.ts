import { keepMedia } from '@/platform/offline/media'
import { keepProgram, type ProgramFile } from '@/platform/offline/program'
import { urlBases } from '../config/settings'

/** Every file of the built app, written here by scripts/worker.ts. */
declare const PROGRAM: ProgramFile[]

keepProgram(PROGRAM)
// What pupils upload lies beside these folders and isn't kept.
keepMedia([`${urlBases.static}/assets/`, ...['yw-static', 'yy-static', 'common'].map(folder => `${urlBases.cos}/${folder}/`)])
