/** A refused request; the message is a sentence for the player. */
export class RuleError extends Error {
  override name = 'RuleError';
}
