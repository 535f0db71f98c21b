// @vitest-environment happy-dom
import { beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { loadPage } from '../../../tests/support/page';
import { render, route } from '../../chrome/screens';
import { listedChats } from '../../conversations/records';
import { $, isHidden } from '../../core/basics/dom';
import { door } from '../../core/door';
import type { Conversation } from '../../core/records/conversation';
import { publish } from '../../core/services';
import { session } from '../../core/session';
import { portraitAddresses, portraitsCopied } from '../../game/portraits/addresses';
import { installList, listWhen } from '../messages/list';
import { installNewChat } from '../messages/new-chat';
import { installHub } from './hub';
import { hubClip } from './text';

/**
 * A chat between Zoi 1, who is played, and another. The thought comes after the text, so a preview
 * that took the last message blindly would show "hm". Day 1009 is yesterday on the clock set
 * below.
 */
const chatWith = (id: string, from: string, t: string, unread: boolean): Conversation => ({
  ids: ['1', id],
  names: { [id]: 'Ellis Holt' },
  portraits: {},
  msgs: [
    { from, k: 'text', t, day: 1009 },
    { from, k: 'thought', t: 'hm' },
  ],
  unread: { 1: unread },
  last: 0,
});

/**
 * The list given to the door reads this variable at each call, so a test can swap the chats
 * without providing the door again.
 */
let chats: Conversation[];
const texts = (selector: string) =>
  [...document.querySelectorAll(selector)].map(({ textContent }) => textContent);

/**
 * Sets the route by hand and draws, so a test starts on a screen without walking there.
 */
function draw(screen: typeof route.screen): void {
  route.screen = screen;
  render();
}

beforeAll(() => {
  loadPage();
  // The spread keeps the rest of each door and replaces just what the tests steer. The unread
  // count is fixed at 1, whatever the chats hold.
  door.provide('threads', { ...door.threads, list: () => chats, unreadCount: () => 1 });
  door.provide('people', { ...door.people, played: () => session.ownerId ?? '' });
  door.provide('pictures', { ...door.pictures, sources: portraitAddresses });
  installHub();
  installList();
  installNewChat();
});

beforeEach(() => {
  loadPage();
  // The first chat is unread and was written by the other side. The second is the played Zoi's own
  // text, with a tag in it that must come out as typed characters.
  chats = [
    chatWith('2', '2', 'are you still coming to the party tonight?', true),
    chatWith('3', '1', '<b>hi', false),
  ];
  publish('HalcyraChat', {
    // The spaces around the name are there to be trimmed: the tile has to show "S".
    getCfg: () => ({ playerName: ' sam ' }),
    update() {},
    talkChats: async () => [
      { who: 1, name: 'Mina Park', texts: 1, last: { role: 'user', content: 'hello' } },
    ],
  });
  Object.assign(session, { ownerId: '1', ownerName: 'Mina Park' });
  Object.assign(session.clock, {
    dayNum: 1010,
    day_of_week: 'Wednesday',
    weather: 'PartlyCloudy',
    temperature: -2.5,
  });
});

describe('the hub', () => {
  it('shows who is played, the weather and the newest text of each chat', async () => {
    draw('hub');
    // The talk preview waits for talkChats, so it appears after draw has returned.
    await vi.waitUntil(() => !isHidden($('hub-talk-last')));
    // The texts come in page order, not in the order of the selector. The last preview has 35
    // characters with its ellipsis; the next word would take it past the 36 that are tried first.
    expect(texts('#hub-clock, #hub-name, #hub-you-initial, .hub-last, #badge-dms')).toEqual([
      'WED · PARTLY CLOUDY -2°',
      'Mina Park',
      'S',
      'You: hello',
      '1',
      'Ellis: are you still coming to the…',
    ]);
  });

  it('shortens a preview until it fits its two lines', () => {
    const bubble = $('hub-dms-last');
    // Stands in for layout: more than 22 characters measure 57 px, over the limit of 43, and
    // shorter text measures 42. The expected cut has 21 characters, so it is the first to fit.
    vi.spyOn(bubble, 'scrollHeight', 'get').mockImplementation(() =>
      bubble.textContent.length > 22 ? 57 : 42,
    );
    draw('hub');
    expect(bubble.textContent).toBe('Ellis: are you still…');
  });

  it('falls back from the portrait to the shape, then to the initial', () => {
    route.screen = 'hub';
    portraitsCopied('Park_01');
    const picture = $<HTMLImageElement>('hub-portrait');
    expect(picture.src).toContain('portraits/1.png');
    picture.dispatchEvent(new Event('error'));
    // Drawing again between the two errors shows that a portrait that failed is not tried once
    // more, but gives way to the shape.
    render();
    expect(picture.src).toContain('av-star.svg');
    picture.dispatchEvent(new Event('error'));
    expect(isHidden(picture)).toBe(true);
  });

  // A single long word is cut inside: 35 characters and the ellipsis make 36. Otherwise the cut
  // falls between words and the colon goes with it. White space is folded first, so "just fits"
  // has exactly 9 characters and stays whole.
  it.each([
    ['Ellis: Supercalifragilisticexpialidocious-things', 36, 'Ellis: Supercalifragilisticexpialid…'],
    ['Ellis: are you still coming', 9, 'Ellis…'],
    [' just\n\nfits ', 9, 'just fits'],
  ])('clips %j at %d to %j', (text, max, clipped) => expect(hubClip(text, max)).toBe(clipped));
});

describe('the chat list', () => {
  it('shows a row for each chat, with its newest text as it was typed', () => {
    draw('list');
    expect(texts('#list-owner, .is-unread .row-time, .row:not(.is-unread) .row-preview')).toEqual([
      "Mina's phone · 2 chats",
      'Yesterday',
      'You: <b>hi',
    ]);
  });

  it('shows a missed call from somebody who never texted until it is opened', () => {
    const missed = (id: string, unread: boolean) => ({
      ...chatWith(id, id, '', unread),
      msgs: [{ from: id, k: 'note' as const, t: 'Missed call', day: 1009 }],
    });
    // Both chats hold nothing but a missed call. The unread one is listed and the read one is
    // dropped, seen from Zoi 1.
    chats = listedChats({ a: missed('2', true), b: missed('3', false) }, '1');
    draw('list');
    expect(texts('.row-preview')).toEqual(['Missed call']);
    draw('hub');
    expect($('hub-dms-last').textContent).toBe('Ellis: Missed call');
  });

  it('offers only to start a conversation while it is empty', () => {
    chats = [];
    draw('list');
    // These are hidden states: false means that the notice for an empty list shows, while the
    // usual button and the list are gone.
    expect(['list-empty', 'btn-new', 'thread-list'].map((id) => isHidden($(id)))).toEqual([
      false,
      true,
      true,
    ]);
  });

  // Day 1008 is two days before Wednesday, so it reads "Mon". Day 1003 is a full week back, where
  // a weekday name would be the same as today's, so the days are counted. A text without a day
  // shows its time.
  it.each([
    [1010, 'Wednesday', '19:40'],
    [undefined, 'Wednesday', '19:40'],
    [1008, 'Wednesday', 'Mon'],
    [1007, '', '3 days ago'],
    [1003, 'Wednesday', '7 days ago'],
  ])('labels a text of day %s, seen on day 1010 (%s), %j', (day, weekday, label) => {
    session.clock.day_of_week = weekday;
    expect(listWhen({ day, time: '19:40' })).toBe(label);
  });
});

it('describes a contact by job and place, else by the relationship', () => {
  const person = { entity_id: 2, first_name: 'Jo', last_name: 'Lee' };
  const friend = { ...person, relationship_label: 'Friend' };
  // The first has a job and a relationship, and the job wins. The last has neither and adds no
  // line, so three contacts give two texts.
  session.contacts = [{ ...friend, job_name: 'Baker', current_site: 'Park' }, friend, person];
  draw('contacts');
  expect(texts('.contact-sub')).toEqual(['Baker · Park', 'Friend']);
});
