export { BOT_PERSONAS, type BotPersona, botPersona } from './personas';
export { type BotProfile, createBotRoster } from './roster';
export { type BotPace, botThinkingDelay } from './thinking';
