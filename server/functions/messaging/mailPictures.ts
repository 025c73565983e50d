import { storagePath } from '@/core/database/paths'
import { fileResponse } from '../../files/fileResponse'
import { mailPictures } from '../../files/folders/messaging'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'

/** Mail programs fetch pictures without signing in, so this one folder is public. */
export default serverFunction({
  method: 'GET',
  route: `/i/${mailPictures.name}/*`,
  caller: 'anyone',
  async handle({ files, params }) {
    const file = await files.find(storagePath(mailPictures.name, ...params['*'].split('/')))
    if (!file) throw new Refusal(404, say('server.unknownFile'))
    return fileResponse(files, file)
  },
})
