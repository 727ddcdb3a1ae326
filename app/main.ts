import './core/boot';
import './kit/styles.css';
import './kit/themed-select';
import './kit/sliders';
import './shell/start';
