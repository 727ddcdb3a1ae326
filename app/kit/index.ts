export { escape, html, type Markup, nothing, raw } from '../../shared/markup';
export { cardImage, cardSrc, label, smallCard } from './cards';
export {
  type ButtonOptions,
  button,
  choices,
  fact,
  field,
  filters,
  header,
  iconButton,
  listRow,
  options,
  pill,
  range,
  rowContent,
  ruleSwitch,
  switchLabel,
  switchRow,
  tabs,
} from './controls';
export { icon } from './icon';
export { botAvatar, initials } from './people';
