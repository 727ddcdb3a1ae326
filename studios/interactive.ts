import './tables/interactive/start';
import { adaptPage } from './runtime/start';

adaptPage();
