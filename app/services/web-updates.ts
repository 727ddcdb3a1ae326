/**
 * The page's second module, beside the application. It looks after new versions of the page in browsers; until
 * the update client stands here, the page has none of its own and every visit gets the newest.
 */
export {};
