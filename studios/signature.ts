import './tables/signature/start';
import { adaptPage } from './runtime/start';

adaptPage();
