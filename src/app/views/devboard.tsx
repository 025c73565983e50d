export { default } from './team_board'
