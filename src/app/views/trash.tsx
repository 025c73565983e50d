export { LeadList as default } from '../LeadList'
