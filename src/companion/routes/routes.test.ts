/*
 * Checks the answers that the phone gets from the game about people, plans and knowledge: how long
 * one serves, what is left with the game closed, and when it must be forgotten. The tests set the
 * game's answers, call the published services or use the screens, and count the requests that went
 * out. Many of the services answer at once from what is held and ask in the background, so a first
 * call often gives the old state and a later one the new.
 */
import { expect, it } from 'vitest';
import {
  failWith,
  fill,
  JUN,
  key,
  MINA,
  pass,
  read,
  SORA,
  shown,
  startCompanion,
  tap,
} from '../../../tests/support/node';

/**
 * The question is asked while the argument is worked out, before the 50 ms. A plain value is
 * therefore the one from before the answer came, and a promise has had time to settle.
 */
const answered = async <T>(asked: T) => pass(50).then(() => asked);

it('answers a card from what it kept, once the game is closed', async () => {
  let phone = await startCompanion();
  const traits = { ambition: 'Art', quirks: { growthLines: ['Grew kinder'] } };
  phone.game.answer({
    facts: { home: 'Park House' },
    traits,
    'bond.get': { adult: true },
    likes: { like: [] },
  });
  // The default is read at each call, so after the restart the same function asks the new phone.
  const card = ({ door, globals } = phone) =>
    answered(
      Promise.all([
        globals.HalcyraChat.profileFacts?.(SORA),
        door.voice.traits(SORA),
        door.chat.bondGet(SORA),
        door.voice.likesNow(SORA),
      ]),
    );
  await card();
  phone.game.setOpen(false);
  phone = await phone.restart();
  // Facts and traits come back as they were, the bond is marked stale, and the likes are null
  // because they are not kept.
  expect(await card()).toEqual([{ home: 'Park House' }, traits, { adult: true, stale: true }, null]);
  expect(phone.globals.HalcyraVoice.growthLines?.(SORA)).toEqual(['Grew kinder']);
  // Nobody asked about Jun while the game was open, so there is nothing kept to fall back on.
  expect(
    await answered(Promise.all([phone.door.chat.bondGet(JUN), phone.door.chat.bondReset(null)])),
  ).toEqual([{ offline: true }, { ok: false, count: 0, offline: true }]);
});

it('tells nothing of the last save’s people about those of the next', async () => {
  const { game, globals } = await startCompanion();
  const plan = { day: 8, title: 'Karaoke', plan: { id: 'p1' } };
  game.answer({ calendar: { res: { state: 'ok', events: [] }, plans: [plan] }, knows: [{ key: 'k1' }] });
  const { HalcyraCalendar: calendar, HalcyraPlans: plans, HalcyraNews: news } = globals;
  const shown = () => [news.knownBy?.(SORA), plans.forDay?.(MINA, 8)];
  void calendar.read(MINA, 0, async () => null);
  // This call is made for its side effect: reading the knowledge sends the request whose answer is
  // checked below.
  shown();
  await pass(50);
  expect(shown()).toEqual([[{ key: 'k1' }], [plan]]);
  game.answer({ knows: [{ key: 'k2' }] });
  game.session({ saveId: 'S2' });
  await pass(15);
  // Both are empty before any new answer is in. The same call asks again, which works within the
  // ten seconds only because the change of save also cleared the times of asking.
  expect(shown()).toEqual([[], []]);
  await pass(50);
  expect(shown()[0]).toEqual([{ key: 'k2' }]);
});

it('keeps the answers about the 80 Ruza asked for last', async () => {
  const { game, globals } = await startCompanion();
  game.answer({ facts: {} });
  // The waits set the answers 50 ms apart, so their times differ and the first one is clearly the
  // oldest.
  for (let id = 1; id <= 81; id++) await answered(globals.HalcyraChat.profileFacts?.(String(id)));
  const kept = Object.keys(JSON.parse(localStorage.getItem('hc_game_routes') ?? ''));
  // Number-like keys are listed in ascending order, so a first key of '2' means that '1' was
  // dropped: 79 others and the new one make 80.
  expect([kept.length, kept[0]]).toEqual([80, '2']);
});

it('asks for the calendar sparingly, and gives nobody the plans of another', async () => {
  const { game, globals } = await startCompanion({
    before: (game) => Object.assign(game.state, { caps: {} }),
  });
  // Without the caps nothing is published; the push below arms the calendar while the app runs.
  expect([globals.HalcyraCalendar, globals.HalcyraNews]).toEqual([undefined, undefined]);
  const [res, plan] = [
    { state: 'ok', events: [] },
    { day: 8, title: 'Karaoke', plan: { id: 'p1' } },
  ];
  game.answer({ calendar: ({ id }) => (id === MINA ? { res, plans: [plan] } : Promise.reject('no')) });
  game.push({ caps: { calendar: true } });
  await pass(100);
  const { HalcyraCalendar: calendar, HalcyraPlans: plans } = globals;
  const ask = (id: string) => answered(calendar.read(id, 0, async () => null));
  // The one request serves this read too, as an answer holds for 15 seconds for the same Zoi and
  // day.
  expect([await ask(MINA), game.sent('calendar').length, plans.forDay?.(MINA, 8)]).toEqual([res, 1, [plan]]);
  // Jun's request is refused. The plans held are still Mina's, and forDay compares the owner, so
  // Jun gets none.
  expect([await ask(JUN), plans.forDay?.(JUN, 8)]).toEqual([res, []]);
  plans.cancel?.('p1', '');
  // The plan is gone before the game has replied; it would come back if the game refused.
  expect(plans.forDay?.(MINA, 8)).toEqual([]);
  // 3 days and 90 minutes are 4410 minutes, at 6e8 ticks each 2646e9; at() takes the same number
  // apart again.
  expect([calendar.ticksAt(3, 1, 30), calendar.at(2646e9)]).toEqual([
    2646e9,
    { day: 3, hour: 1, minute: 30 },
  ]);
});

it('shows the last plans when started with the game closed, and calls none of them off then', async () => {
  const plan = { id: 'p1', title: 'Karaoke', status: 'agreed', day: 8, hour: 19 };
  let phone = await startCompanion({
    before: (game) =>
      game.answer({
        calendar: { res: { state: 'ok', events: [] }, plans: [{ day: 8, title: 'Karaoke', plan }] },
      }),
  });
  await pass(500);
  phone.game.setOpen(false);
  phone = await phone.restart({ runMs: 500 });
  expect(read('.today-title')).toEqual(['Karaoke']);
  phone.globals.HalcyraPlans.cancel?.('p1', '');
  await pass(500);
  // The cancelled plan leaves the list and is put back when the closed game cannot take it, with a
  // message to say why.
  expect(read('.today-title, #cf-title')).toEqual(['Karaoke', 'The game is closed']);
});

it('shows the plans of a new day at once, also when its clock stands still', async () => {
  const res = { state: 'ok', events: [] };
  // This answer has no plans at all, which must count as an empty list.
  const { game } = await startCompanion({ before: (game) => game.answer({ calendar: { res } }) });
  const plan = { id: 'p1', title: 'Karaoke', status: 'agreed', day: 9, hour: 19 };
  game.answer({ calendar: { res, plans: [{ day: 9, title: 'Karaoke', plan }] } });
  const { clock } = game.state.session;
  // Only half a second passes, far less than the 15 that an answer holds, so it is the new dayNum
  // that makes the phone ask again.
  game.session({ clock: { ...clock, dayNum: 9, day_of_week: 'Wednesday' } });
  await pass(500);
  expect(read('.today-title')).toEqual(['Karaoke']);
});

it("shows the game's holidays in the game's language, though the hub was drawn before the link was up", async () => {
  // The holiday's name is only a text id in the table. The second answer turns it into the words
  // that the hub has to show.
  const answers: Record<string, unknown> = {
    'data.table_get_all': [
      {
        iD: 'BlossomDay',
        calendarEventNameTextId: 'blossom',
        calendarEventType: 'Holiday',
        calendarEventSchedules: [{ dayOfWeek: 'Tuesday' }],
        seasonTypes: ['Spring'],
      },
    ],
    'l10n.get': { blossom: 'Bloesemfeest' },
  };
  await startCompanion({
    before(game) {
      game.answer({ cli: ({ cmd }) => answers[cmd] });
      game.state.session.clock = { ...game.state.session.clock, season: 'Spring' };
    },
  });
  await pass(500);
  expect(read('.today-title')).toEqual(['Bloesemfeest']);
});

it('asks what a Zoi knows once in ten seconds, and after an edit that the game took', async () => {
  const { game, globals } = await startCompanion();
  const { HalcyraNews: news } = globals;
  const known = [{ key: 'k1' }];
  game.answer({ knows: known, 'knows.forget': failWith('no') });
  expect(await answered(news.knownBy?.(SORA))).toEqual([]);
  // The list is read before the requests are counted, so a second request made by this read would
  // show in the count.
  expect([news.knownBy?.(SORA), game.sent('knows').length]).toEqual([known, 1]);
  expect(await answered(news.forget?.(SORA, 'k1'))).toEqual({ ok: false });
  // A refused edit changes nothing in the game, so it does not cause a new request.
  expect([news.knownBy?.(SORA), game.sent('knows').length]).toEqual([known, 1]);
  game.answer({ knows: [], 'knows.forget': true });
  await answered(news.forget?.(SORA, 'k1'));
  // An edit that was taken fetches the list again in spite of the ten seconds, and before forget()
  // resolves.
  expect([news.knownBy?.(SORA), game.sent('knows').length]).toEqual([[], 2]);
});

it('leaves in their boxes the words that the game did not take, and says "Saved." once it has them', async () => {
  const known = [
    { key: 'k1', what: 'Felix bought a boat.' },
    { key: 'k2', what: 'Mina swims.' },
  ];
  const bond = { scenario: 'Neighbours' };
  const { game } = await startCompanion({
    before({ state, answer }) {
      state.cfg.editFeelings = true;
      // The answers change known and bond themselves, so these two show what the game has really
      // taken.
      answer({
        knows: known,
        'knows.item': ({ patch }) => Boolean(Object.assign(known[0] ?? {}, { what: patch.text })),
        'knows.add': ({ item }) => known.push({ key: 'k3', what: item.text }),
        'bond.get': bond,
        'bond.edit': ({ edit }) => Object.assign(bond, edit) && { ok: true },
      });
    },
  });
  const { openProfile } = await import('../../screens/open-profile');
  const boxes = () => shown<HTMLTextAreaElement>('#pf-knows-rows .pf-input').map(({ value }) => value);
  const story = () => shown<HTMLTextAreaElement>('#pf-bond-bars textarea').map(({ value }) => value);
  const said = () => read('#cf-title, #pf-status');

  openProfile(SORA);
  await tap('.pf-tab', 'Knows');
  game.setOpen(false);
  await tap('#pf-knows-rows .pf-value', 'Felix');
  await fill('#pf-knows-rows .pf-input', 'Felix bought a bike.');
  await tap('#pf-knows-rows .pf-value', 'Mina');
  await pass(100);
  // The refused words stay in their box, also when a second sentence is opened beside it.
  expect([boxes(), said()]).toEqual([['Felix bought a bike.', 'Mina swims.'], ['The game is closed']]);
  await tap('#cf-yes');
  game.setOpen(true);
  await tap('#pf-knows-add');
  // Now that the game is open the waiting words get through, and "Saved." appears only with them
  // in the game's list.
  expect([known.map(({ what }) => what), said()]).toEqual([
    ['Felix bought a bike.', 'Mina swims.'],
    ['Saved.'],
  ]);

  await pass(1000);
  game.setOpen(false);
  key(await fill('#pf-knows-rows .pf-input', 'Jun sings.'), 'Enter');
  await pass(100);
  // A new sentence is treated like a changed one: refused on Enter, it stays in its box to be sent
  // later.
  expect(boxes()).toEqual(['Jun sings.']);
  await tap('#cf-yes');
  game.setOpen(true);
  await tap('#pf-knows-rows .pf-pencil.on');
  expect([boxes(), read('#pf-knows-rows .pf-value')]).toEqual([
    [],
    ['Felix bought a bike.', 'Mina swims.', 'Jun sings.'],
  ]);

  openProfile('player');
  await pass(2000);
  game.setOpen(false);
  (await fill('#pf-bond-bars textarea', 'Old classmates')).blur();
  await pass(100);
  await tap('#cf-yes');
  // The box shows what was typed while the game still has the old story.
  expect([story(), bond.scenario]).toEqual([['Old classmates'], 'Neighbours']);
  game.setOpen(true);
  await tap('#scr-profile .back-btn');
  openProfile('player');
  await pass(100);
  // Leaving the card gives up the refused words, and the box is filled from the game again.
  expect(story()).toEqual(['Neighbours']);
  (await fill('#pf-bond-bars textarea', 'Old classmates')).blur();
  await pass(100);
  expect([story(), bond.scenario]).toEqual([['Old classmates'], 'Old classmates']);
});
