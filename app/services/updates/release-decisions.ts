/*
 * Remembers per server what the player answered to each release. The decisions live in memory and
 * are copied to `localStorage`, so unreadable or refused storage never stops the page.
 */
import { asRecord, isRecord } from '../../../shared/values';
import { state } from '../../core/state';

const KEY = 'korvane.release-decisions.v1';
const MOST = 50;

/** What the player has answered to a release: yes, or not before a certain moment. */
export interface Decision {
  accepted?: true;
  deferUntil?: number;
  at: number;
}

function parse(text: string | null): Record<string, Decision> {
  try {
    const stored = Object.entries(asRecord(JSON.parse(text ?? '{}')));
    return Object.fromEntries(stored.filter(([, decision]) => isRecord(decision))) as Record<
      string,
      Decision
    >;
  } catch {
    return {};
  }
}

function read(): Record<string, Decision> {
  try {
    return parse(localStorage.getItem(KEY));
  } catch {
    return {};
  }
}

let decisions = read();
// The browser sends this event only to other pages of the same origin, so an answer given in one
// tab reaches the rest.
addEventListener('storage', ({ key, newValue }) => {
  if (key === KEY) decisions = parse(newValue);
});

/**
 * A server address with or without its final slash gives the same key.
 */
const keyOf = (id: string) => `${state.server.replace(/\/$/, '')}|${id}`;

export const decisionOn = (id: string): Decision | undefined => decisions[keyOf(id)];

export function decide(id: string, decision: Omit<Decision, 'at'>): void {
  // The new answer replaces the old one whole: accepting drops an earlier `deferUntil`. With a
  // 51st entry, the oldest goes.
  const all = { ...decisions, [keyOf(id)]: { ...decision, at: Date.now() } };
  decisions = Object.fromEntries(
    Object.entries(all)
      .sort(([, a], [, b]) => b.at - a.at)
      .slice(0, MOST),
  );
  try {
    localStorage.setItem(KEY, JSON.stringify(decisions));
  } catch {
    // It holds as long as the page.
  }
}
