// The same order as on the page with the furnished tables.
import './tables/signature/start';
