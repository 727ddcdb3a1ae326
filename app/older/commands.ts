/*
 * Keeps old action names answered: the voice requests share one written notice, and `rematch` is
 * handed on to `rematch-start`. The handlers that change state do so before `hub.render()`, which
 * draws from it.
 */
import { actionNamed, registerActions } from '../core/actions';
import { hub } from '../core/hub';
import { persist } from '../core/persist';
import { stopGuide } from '../core/sound';
import { state } from '../core/state';
import { toast } from '../core/toast';
import { pendingPlay } from '../play/pending';

// What buttons of earlier versions ask for. None of today's pages has them any more.

const written = () => toast('Les conseils de Pimlo sont disponibles à l’écrit.');

// `rematch-start` is looked up when the control is used, so it may be registered after this module
// has loaded, but must be by then.
registerActions({
  'speak-hint': written,
  'speak-lesson': written,
  'sample-voice': written,
  'stop-voice': stopGuide,
  'cancel-family'() {
    state.table.familyChoice = undefined;
    pendingPlay.action = undefined;
    hub.render();
  },
  'avatar-color'() {
    const { profile } = state;
    // Only green turns gold; any other value, a missing one too, turns green.
    profile.avatar = profile.avatar === 'green' ? 'gold' : 'green';
    persist();
    hub.render();
  },
  rematch: { run: (control) => actionNamed('rematch-start')!(control), waiting: 'Nouveau tournoi…' },
});
