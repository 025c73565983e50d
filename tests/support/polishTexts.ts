import { addCatalogue } from '@/core/text'
import polish from '../../catalogues/pl'

addCatalogue('pl', polish)
