import { codeOfReply, type RefusalCode } from '../../shared/protocol/refusals';

/** The server's refusal; the sentence is for the player, the code for programs. */
export class ServerError extends Error {
  readonly code: RefusalCode | undefined;

  constructor(
    sentence: string,
    readonly status: number,
    readonly data: unknown,
  ) {
    super(sentence);
    this.code = codeOfReply(status, data);
  }
}

/** Nobody answered, or not the game server: what was asked for may have happened or not. */
export class UnheardError extends Error {
  constructor(sentence = 'Le service Korvane est momentanément indisponible.') {
    super(sentence);
  }
}

export type FailureCode = RefusalCode | 'unheard';

/** What has gone wrong, for programs; nothing when neither the server nor the line is the reason. */
export function codeOf(error: unknown): FailureCode | undefined {
  if (error instanceof UnheardError) return 'unheard';
  return error instanceof ServerError ? error.code : undefined;
}
