// The frame scheduler comes first, then the page itself, then what else drives it, the bridge last: each finds the
// functions of those before it, and all of them stand before the page starts.
import './tables/interactive/start';
