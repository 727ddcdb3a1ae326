/**
 * The oldest browsers that play: Safari 15.6, the last that many iPhones and iPads get, and what came out in the
 * same summer. The build rewrites newer syntax for them; newer functions are kept out by lint and types.
 */
export const OLDEST_BROWSERS = ['safari15.6', 'chrome104', 'firefox103'];
