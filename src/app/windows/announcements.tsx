export { SystemAnnouncementsBanner as default } from '../banners/SystemAnnouncementsBanner'
