/*
 * Loads the page's modules first, because adapting replaces some functions.
 */
import './tables/signature/start';
import './runtime/composer/glue';
import { adaptPage } from './runtime/start';

adaptPage();
