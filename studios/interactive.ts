/*
 * Runs the table page's start module and then the composer glue, and adapts the page only after
 * both.
 */
import './tables/interactive/start';
import './runtime/composer/glue';
import { adaptPage } from './runtime/start';

adaptPage();
