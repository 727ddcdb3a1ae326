/*
 * Registers old action names when the module is imported. Some handlers just show a notice, others
 * change the state and then draw the page again.
 */
import { actionNamed, registerActions } from '../app/core/actions';
import { hub } from '../app/core/hub';
import { change } from '../app/core/persist';
import { stopGuide } from '../app/core/sound';
import { state } from '../app/core/state';
import { toast } from '../app/core/toast';
import { pendingPlay } from '../app/play/pending';

// What buttons of earlier versions ask for. None of today's pages has them any more.

const written = () => toast('Les conseils de Pimlo sont disponibles à l’écrit.');

// `rematch` looks up 'rematch-start' when it runs, not on import, so that action may be registered
// later but must exist by the first press.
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
    // Any avatar other than 'green' becomes 'green'; from then on it alternates with 'gold'.
    change(({ profile }) => (profile.avatar = profile.avatar === 'green' ? 'gold' : 'green'));
    hub.render();
  },
  rematch: { run: (control) => actionNamed('rematch-start')!(control), waiting: 'Nouveau tournoi…' },
});
