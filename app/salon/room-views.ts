import { registerControls } from '../core/actions';
import { emit } from '../core/events';

/** The buttons say from where the room is to be seen; whatever draws it follows them. */
registerControls({ roomView: (view) => emit('korvane-room-view', view) });
