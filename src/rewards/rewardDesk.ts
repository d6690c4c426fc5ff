/** What the provider of the rewards fetches once the first page stands. */
export { tellRewards } from './rewardNews.ts'
export { rewardService } from './rewardService.ts'
