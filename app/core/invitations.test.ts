import { expect, it } from 'vitest';
import { KORVANE_SERVER, KORVANE_SITE } from '../../shared/official-origins';
import { invitationLinks, parseInvitation, roomCodeIn } from './invitations';
import { defaultServer, publicServiceURL, validateServerAddress } from './origins';

const HTTPS = 'Utilisez une adresse de serveur HTTPS sans identifiants ni paramètres.';
const LOCAL = 'Utilisez HTTPS. Le HTTP de développement est réservé à la connexion locale USB.';

it.each([
  ['https://jeu.example/table', false, 'https://jeu.example'],
  ['http://localhost:8080', true, 'http://localhost:8080'],
  ['http://[::1]:8080', true, 'http://[::1]:8080'],
  ['http://10.0.2.2:8080', true, 'http://10.0.2.2:8080'],
  ['http://localhost:8080', false, LOCAL],
  ['http://jeu.example', true, LOCAL],
  ['https://moi:secret@jeu.example', false, HTTPS],
  ['https://jeu.example/?a=1', false, HTTPS],
  ['ftp://jeu.example', true, HTTPS],
  ['jeu.example', false, 'Utilisez une adresse de serveur complète, qui commence par https://.'],
])('server address %s, development %s: %s', (address, development, outcome) => {
  const answer = () => validateServerAddress(address, { development });
  if (outcome.startsWith('http')) expect(answer()).toBe(outcome);
  else expect(answer).toThrow(outcome);
});

it.each<[string, string, string, string?]>([
  ['https://moi.example/jeu', 'korvane.example', 'https://moi.example'],
  ['https://moi.example/jeu', '192.168.1.20', 'https://moi.example', 'http://page'],
  ['', '192.168.1.20', 'http://page', 'http://page'],
  ['https://play.korvane.example', 'korvane.example', KORVANE_SERVER],
  ['http://moi.example', 'korvane.example', KORVANE_SERVER],
  ['https://moi.example/?a=1', 'korvane.example', KORVANE_SERVER],
  ['', 'korvane.example', KORVANE_SERVER],
  ['', '127.0.0.1', 'http://page'],
])('shell says "%s" on the host %s: %s, page delivered by %s', (nativeServer, hostname, server, own) => {
  expect(defaultServer({ origin: 'http://page', hostname, nativeServer, own })).toBe(server);
});

it('shows no link that leads astray', () => {
  expect(publicServiceURL('site', `${KORVANE_SITE}/aide?x=1`)).toBe(`${KORVANE_SITE}/aide?x=1`);
  for (const address of [
    'javascript:alert(1)',
    KORVANE_SERVER,
    'https://play.korvane.example',
    'https://a@b.example',
  ])
    expect(publicServiceURL('site', address)).toBe(`${KORVANE_SITE}/`);
});

it('finds its way back from its own links', () => {
  const links = invitationLinks('https://jeu.example', 'AB12CD');
  expect(links).toEqual({
    web: 'https://jeu.example/?join=AB12CD',
    app: 'korvane://join?server=https%3A%2F%2Fjeu.example&room=AB12CD',
    local: false,
  });
  for (const link of [links.web, links.app, links.app.replace('AB12CD', 'ab12cd')])
    expect(parseInvitation(link)).toEqual({ code: 'AB12CD', server: 'https://jeu.example' });
  expect(invitationLinks('http://127.0.0.1:8080', 'AB12CD', { development: true }).local).toBe(true);
  expect(invitationLinks('https://play.korvane.example', 'AB12CD').web).toContain(KORVANE_SERVER);
  expect(() => invitationLinks('https://jeu.example', 'ab12cd')).toThrow('Code de salon invalide.');
});

it.each([
  ['https://jeu.example/?join=AB12CD&server=https://autre.example', 'https://jeu.example'],
  ['korvane://join?server=https://play.korvane.example&room=AB12CD', KORVANE_SERVER],
  ['korvane:join?server=https://jeu.example&room=AB12CD', 'Invitation non reconnue.'],
  ['mailto:moi@jeu.example?join=AB12CD', 'Invitation non reconnue.'],
  ['https://jeu.example/?join=AB12C', 'Le code de cette invitation est invalide.'],
  ['https://jeu.example/', 'Le code de cette invitation est invalide.'],
  ['korvane://join?server=http://jeu.example&room=AB12CD', LOCAL],
  ['viens jouer', 'Ce lien d’invitation est incomplet. Demandez-en un nouveau.'],
])('invitation %s: %s', (link, outcome) => {
  if (outcome.startsWith('https:')) expect(parseInvitation(link).server).toBe(outcome);
  else expect(() => parseInvitation(link)).toThrow(outcome);
});

it.each([
  [' e23858\n', 'E23858'],
  ['E23 858', 'E23858'],
  ['Voici le code : E23858.', 'E23858'],
  ['https://jeu.example/?join=E23858', 'E23858'],
  ['À tout à l’heure !', undefined],
])('finds the room code in %j', (copied, code) => {
  expect(roomCodeIn(copied)).toBe(code);
});
