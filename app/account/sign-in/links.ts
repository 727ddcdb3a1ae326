import { state } from '../../core/state';

export interface LinkRequest {
  mode: 'verify' | 'reset';
  /** The link carries a code of its own, as earlier mails did; it counts for nothing any more. */
  legacy: boolean;
  /** What is left of the address. */
  search: string;
  hash: string;
}

const OLD_PARAMETERS = ['code', 'token', 'email'];

/** What a link of a mail asks for; nothing when the address is no such link. */
export function accountLinkRequest(search: string, hash: string): LinkRequest | undefined {
  const parameters = new URLSearchParams(search);
  const old = /^#account-(verify|reset)=/.exec(hash)?.[1];
  const mode = old ?? parameters.get('account');
  if (mode !== 'verify' && mode !== 'reset') return undefined;
  const legacy = old !== undefined || OLD_PARAMETERS.some((name) => parameters.has(name));
  for (const name of ['account', ...OLD_PARAMETERS]) parameters.delete(name);
  const rest = String(parameters);
  return { mode, legacy, search: rest && `?${rest}`, hash: '#account' };
}

/** Takes a link out of the address, so that it counts once; true when there was one. */
export function consumeAccountLink(): boolean {
  const link = accountLinkRequest(location.search, location.hash);
  if (!link) return false;
  const { mode, legacy, search, hash } = link;
  const accountVerifyIntent = mode === 'verify';
  Object.assign(state.account, { accountMode: mode, accountVerifyIntent, accountLegacyLink: legacy });
  history.replaceState(history.state, '', location.pathname + search + hash);
  return true;
}
