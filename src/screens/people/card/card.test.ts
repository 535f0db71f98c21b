/*
 * Drives the profile card as a player would, by tapping and typing in a started app, and checks
 * both what the card shows and what was stored or sent. Most tests begin with openCard, which
 * starts a host and opens one person's card; the last three start the companion instead. The
 * helpers type and write differ in one step: type leaves the row open, write ends it with Enter.
 * The fixed waits matter, because the card fills in and saves over time, and several tests place
 * an event inside such a wait on purpose.
 */
import { expect, it, vi } from 'vitest';
import {
  brain,
  CAST,
  changeBrain,
  delayBrain,
  FELIX,
  fill,
  JUN,
  key,
  LIO,
  MINA,
  pass,
  read,
  SORA,
  screen,
  shown,
  startCompanion,
  startHost,
  tap,
  until,
} from '../../../../tests/support/node';

/**
 * Starts with the tour already seen, unless the given settings say otherwise, since they are
 * spread last. The result adds visit, which opens a further card in the same app.
 */
async function openCard(id: string, settings = {}) {
  const host = await startHost({ settings: { tourSeen: true, ...settings } });
  await host.openApp();
  const { openProfile } = await import('../../open-profile');
  const visit = async (next: string) => {
    openProfile(next);
    // Gives the card time to fill in before anything is read from it.
    await pass(500);
  };
  await visit(id);
  return { ...host, openProfile, visit };
}

const row = (name: string) => `[data-edit="${name}"]`;
/**
 * Cards of the other tabs stay in the document with the class tabhide, so a plain selector would
 * read them too.
 */
const onTab = (selector: string) => read(`.pf-card:not(.tabhide) ${selector}`);
const back = () => tap('#scr-profile .back-btn');

async function toTab(title: string): Promise<void> {
  await tap('.pf-tab', title);
  await pass(400);
}

/** Leaves the row open. */
async function type(name: string, words: string): Promise<HTMLElement> {
  await tap(`${row(name)} .pf-value`);
  return fill(`${row(name)} .pf-input`, words);
}

/**
 * Enter stores the row, unlike type alone.
 */
const write = async (name: string, words: string) => key(await type(name, words), 'Enter');

it('says something true on every tab, and what the player writes reaches the next prompt', async () => {
  const { ai } = await openCard(SORA);
  expect(read('.pf-top > [id^="pf-"]').slice(1, 3)).toEqual(['Sora Lindqvist', 'Best Friend']);
  // Each bar is read as one string, its name followed by its tier: "Friendship" and "BFF" give
  // "FriendshipBFF".
  expect(onTab('.rel-top')).toEqual(['FriendshipBFF', 'RomanceNo spark', 'BusinessNo dealings']);
  expect(onTab('.pf-kv')).toEqual(
    expect.arrayContaining(['PronounsShe/Her', 'HomeThe Loft', 'HairLong pink hair']),
  );
  await toTab('Personality');
  expect(onTab('.pf-kv')).toEqual(
    expect.arrayContaining(['NatureOutgoing', 'LikesGossip, karaoke, vintage coats']),
  );
  await toTab('Now');
  expect(onTab('.pf-kv')).toContain('MoodExcited');
  await toTab('Knows');
  expect(onTab('.pf-value')).toContain('Mina drew Victor as a goose at the spring fair.');

  await toTab('Notes');
  // The tags must come back as plain characters, and the name inside must still become a link.
  const secret = '<b>drinks</b> decaf with Felix';
  await write('secrets', secret);
  await write('pre.fears', 'swans');
  await write('nick', 'Bean');
  expect(read(`${row('secrets')} .pf-value, ${row('secrets')} .pf-link`)).toEqual([secret, 'Felix Brandt']);
  expect(read('#pf-name, #pf-status')).toEqual(['Bean', 'Saved.']);

  await tap('#pf-act-msg');
  key(await fill('#msg-input', 'Lunch?'), 'Enter');
  await until(() => ai.requests('reply').length > 0);
  // Looks at the request itself, so a note that is stored but left out of the prompt fails here.
  // The row pre.fears arrives as "Fears: swans".
  const sent = JSON.stringify(ai.requests('reply'));
  expect([sent.includes(secret), sent.includes('Fears: swans')]).toEqual([true, true]);
});

it("never shows or saves one person's data on another's card", async () => {
  const { openProfile, visit, sandbox } = await openCard(MINA);
  // Sora's facts now take 900, longer than the 400 that toTab waits, so they are still on their
  // way when her Notes tab is used.
  delayBrain('HalcyraChat', 'profileFacts', 900);
  openProfile(SORA);
  await toTab('Notes');
  await type('facts', 'about Sora');
  // Jun's own facts are empty from here on, so a home on his card could only come from Sora's late
  // answer.
  changeBrain({ HalcyraChat: { profileFacts: async () => null } });
  await visit(JUN);
  // Together with the waits before it, this outlasts the delay of 900.
  await pass(1000);
  expect(onTab('.pf-kv')).toContain('Home-');
  // Leaving the card stored the open row, under the person it was typed for.
  expect([SORA, JUN].map((id) => brain.HalcyraMemory.profile?.(id).facts)).toEqual(['about Sora', undefined]);

  await back();
  expect(read('#pf-name, .pf-tab.on')).toEqual(['Sora Lindqvist', 'Overview']);
  await type('nick', 'Bean');
  // The played Zoi changes while the nickname is still being typed. It must be kept for Mina, who
  // was played then, and not for Jun.
  sandbox.play(CAST.spouse);
  await until(() => screen() === 'hub');
  expect([MINA, JUN].map((owner) => brain.HalcyraMemory.nickname?.(owner, SORA))).toEqual(['Bean', '']);

  await pass(5000);
  await visit(SORA);
  await type('secrets', 'of the other save');
  // Here a whole other save loads over an open row. Its words belong to neither person in the new
  // save, so the row closes and nothing is stored.
  sandbox.loadSave('holt');
  await until(() => read('#pf-name')[0] === 'Bruno Castell' || screen() === 'hub');
  expect(shown('.pf-row.editing')).toEqual([]);
  expect(brain.HalcyraMemory.profile?.(SORA).secrets).toBeUndefined();
});

it('returns to the chat by Message, however many cards were walked through, or says why not', async () => {
  const { visit, globals } = await openCard(SORA);
  await tap('#pf-act-msg');
  await tap('#th-more');
  expect(read('.menu-item')).toEqual(['View profile', 'Memory', 'Block Sora']);
  await tap('.menu-item', 'View profile');
  // Puts another card between the chat and the card that Message is tapped on; Back by single
  // steps would stop there.
  await visit(LIO);
  // Somebody too young for a phone gets neither Message nor Call, only Memory.
  expect(read('#pf-tag, .pf-act')).toEqual(['Too young for a phone', 'Memory']);
  await visit(SORA);
  await tap('#pf-act-msg');
  await pass(500);
  expect(screen()).toBe('thread');
  await visit(SORA);
  // An own provider with an empty address counts as no AI. Message must then stay on the card and
  // say what to choose, although the chat lies right under it.
  globals.HalcyraHost.cfg.update({ provider: 'own', url: '' });
  await tap('#pf-act-msg');
  expect([screen(), read('#cf-title')]).toEqual(['profile', ['Choose an AI first']]);
});

it('guards a box that the view emptied, and saves one that the player emptied', async () => {
  await openCard(FELIX);
  await write('facts', 'a twin');
  const stored = () => brain.HalcyraMemory.profile?.(FELIX).facts;
  const box = document.querySelector(`${row('facts')} .pf-input`) as HTMLTextAreaElement;
  const open = () => shown(`${row('facts')} .pf-value`)[0]?.click();

  open();
  // Sets the value directly, with no input event, as a view that loses its text would. The stored
  // words must return by themselves.
  box.value = '';
  await pass(60);
  expect(box.value).toBe('a twin');
  // The same again, but with Enter before the words can return: the empty box must not overwrite
  // what is stored.
  box.value = '';
  key(box, 'Enter');
  expect(stored()).toBe('a twin');

  key(await type('facts', 'never mind'), 'Escape');
  expect(stored()).toBe('a twin');
  // This time the text is emptied through fill, as typing does, so the empty string is a real
  // change and is stored.
  await write('facts', '');
  expect(stored()).toBe('');
});

it('stores of an open row only what the player changed, over what came in elsewhere', async () => {
  await openCard(FELIX);
  const { saveProfile, profile } = brain.HalcyraMemory;
  saveProfile?.(FELIX, { facts: 'a twin', sections: { s1: { t: 'Pets', v: 'a cat' } } });
  (await import('../../open-profile')).reloadCard();
  await tap(`${row('facts')} .pf-value`);
  // The row was opened on "a twin" and not changed. Opening the next row closes it, and that must
  // not write the old words over "an only child".
  saveProfile?.(FELIX, { facts: 'an only child' });
  await tap(`${row('sec.s1')} .pf-value`);
  // The title changes elsewhere while the text is being edited. Only the text was typed, so the
  // new title must stay beside "two cats".
  saveProfile?.(FELIX, { sections: { s1: { t: 'Animals', v: 'a dog' } } });
  key(await fill(`${row('sec.s1')} .pf-input`, 'two cats'), 'Enter');
  expect(profile?.(FELIX)).toMatchObject({
    facts: 'an only child',
    sections: [{ t: 'Animals', v: 'two cats' }],
  });
});

it("keeps the player's own sections, and drops one that was left empty", async () => {
  await openCard(FELIX);
  const titles = () => brain.HalcyraMemory.profile?.(FELIX).sections?.map(({ t }) => t);
  // Runs of spaces shrink to one, and the section that got no title is gone after the edit.
  for (const title of ['Old   pets', '', 'Debts']) {
    await tap('#pf-custom-add');
    await fill('.pf-title-input', title);
  }
  await tap('#pf-custom-card .pf-card-edit');
  expect(read('#pf-custom-rows .pf-label')).toEqual(['Old pets', 'Debts']);

  await tap('#pf-custom-card .pf-card-edit');
  // Left unsaved on purpose: removing the other section redraws the list, and these words must
  // survive it.
  await fill('#pf-custom-rows > :last-child .pf-input', 'owes Jun');
  await tap('#pf-custom-rows > :first-child .pf-remove');
  await tap('#cf-yes');
  expect(titles()).toEqual(['Debts']);
  // Leaving the card stores what is still open.
  await back();
  expect(brain.HalcyraMemory.profile?.(FELIX).sections).toMatchObject([{ t: 'Debts', v: 'owes Jun' }]);
});

it('lets the player correct what somebody knows, only while feelings may be edited', async () => {
  const { globals } = await openCard(FELIX, { editFeelings: true });
  const known = () => brain.HalcyraNews.knownBy?.(FELIX).map(({ what, believes }) => `${what} ${believes}`);
  await toTab('Knows');
  // Emptying a sentence does not delete it; the list below still has the original words.
  await write('know.n0', '');
  await tap(`${row('know.n0')} .pf-value`);
  await tap(`${row('know.n0')} .segment`, 'Doubts');
  expect(read('.know-source')).toEqual(['saw it·Today·Doubts']);
  await tap('#pf-knows-add');
  // A sentence added by the player starts out as believed.
  key(await fill(`${row('know.draft')} .pf-input`, 'Amara likes him'), 'Enter');
  await pass(10);
  expect(known()).toEqual([
    'Felix bought two coffees and walked toward the clinic. Doubts it',
    'Amara likes him Believes it',
  ]);
  // The first name alone is enough for a link, which carries the full name.
  expect(read('#pf-knows-rows .pf-link')).toEqual(['Amara Okafor']);

  await tap('#pf-knows-rows .pf-value', 'Amara');
  await fill('#pf-knows-rows .pf-input', 'Amara adores him');
  // Saves the open row, which draws the list anew.
  await tap(`${row('know.n0')} .pf-value`);
  // Only the first sentence may go, and the second must keep the correction made just before.
  await tap('.pf-remove');
  await tap('#cf-yes');
  expect(read('#pf-knows-rows .pf-value')).toEqual(['Amara adores him']);

  // With the setting off, the list loses its pencils and its add button, and a tap on the note
  // below opens no box.
  globals.HalcyraHost?.cfg.update({ editFeelings: false });
  globals.HalcyraProfileKnowsRedraw?.();
  await tap(`${row('note.zoi')} .pf-value`);
  expect(shown('#pf-knows-card .pf-pencil, #pf-knows-card .pf-card-edit, #pf-knows-add, .editing')).toEqual(
    [],
  );
});

it('leaves a sentence that the news module did not take in its box', async () => {
  await openCard(FELIX, { editFeelings: true });
  // An undefined answer counts as not taken. The words must stay in the box, with no "Saved."
  // above them.
  changeBrain({ HalcyraNews: { editItem: () => undefined } });
  await toTab('Knows');
  await write('know.n0', 'Felix bought tea.');
  await pass(100);
  const [box] = shown<HTMLTextAreaElement>(`${row('know.n0')} .pf-input`);
  expect([box?.value, read('#pf-status')]).toEqual(['Felix bought tea.', []]);
});

it('calls a plan off at the second tap but at no double click, and keeps No romance by the smaller number', async () => {
  const { wf, visit } = await openCard(SORA);
  await tap('#pf-plans-rows .act-row');
  await pass(4000);
  // This tap only arms the row, whose words change to "Tap again".
  await tap('#pf-plans-rows .act-row', 'Call it off');
  const [again] = shown('#pf-plans-rows .act-row');
  // A detail of 2 marks the second click of a double click. It must not confirm, so the plan is
  // still listed.
  again?.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 2 }));
  await pass(300);
  expect(read('#pf-plans-rows .set-title')).toEqual(['Karaoke · Corner Cafe']);
  await tap('#pf-plans-rows .act-row', 'Tap again');
  await pass(300);
  expect(shown('#pf-plans-card')).toEqual([]);

  await visit(String(CAST.nine));
  await tap('#pf-noromance');
  // The smaller number comes first in the key, 9 before 101, so both people of a pair lead to one
  // entry. The second tap removes the entry instead of storing a zero.
  expect(wf.state.hcNoRomance).toEqual({ '9_101': 1 });
  await tap('#pf-noromance');
  expect(wf.state.hcNoRomance).toEqual({});
});

it("stores the player's own rows, and refuses what is no age", async () => {
  const { globals } = await openCard('player');
  // Spaces and angle brackets are taken off, which leaves "Lee".
  await write('you.lastName', ' <Lee> ');
  // One above the highest age allowed. The row still shows "Optional", so nothing was stored.
  await write('you.age', '121');
  expect(read(`#you-status, ${row('you.age')} .pf-value`)).toEqual([
    'Optional',
    'Age is a number from 1 to 120.',
  ]);
  await tap('#pf-you-card .pf-card-edit');
  // The same rule must hold when several rows are open and are stored together by the edit button.
  await fill(`${row('you.age')} .pf-input`, '130');
  await fill(`${row('you.pronouns')} .pf-input`, 'they/them');
  await tap('#pf-you-card .pf-card-edit');
  expect(read('#you-status')).toEqual(['Age is a number from 1 to 120.']);
  await write('note.you', 'trusts them');
  expect(globals.HalcyraHost?.cfg.get().playerLastName).toBe('Lee');
  expect(brain.HalcyraMemory.notes?.(MINA, 'talk')).toBe('trusts them');
});

it('keeps what an open row says when the phone app is killed in the background', async () => {
  const phone = await startCompanion();
  // With the game closed, the words can only be kept on the phone itself.
  phone.game.setOpen(false);
  (await import('../../open-profile')).openProfile(SORA);
  await toTab('Notes');
  const facts = await type('facts', 'a twin');
  // The event alone is not enough, as the page must also say that it is hidden. The row is stored
  // but stays open for a player who comes back.
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  document.dispatchEvent(new Event('visibilitychange'));
  expect(shown(`${row('facts')} .pf-input`)).toEqual([facts]);
  await pass(50);
  // A restart shows that the words were really kept and did not just stay in the box.
  const { door } = await phone.restart();
  expect(door.memory.profile(SORA).facts).toBe('a twin');
});

it('stores once more what the game refused while its row was open in the background', async () => {
  const { game } = await startCompanion({
    before({ answer, state }) {
      answer({ knows: [{ key: 'n0', what: 'Jun bakes' }], 'knows.item': { ok: false } });
      state.cfg = { ...state.cfg, editFeelings: true };
    },
  });
  (await import('../../open-profile')).openProfile(JUN);
  await toTab('Knows');
  const box = await type('know.n0', 'Jun bakes bread');
  // The first attempt, which the game refuses. The words do not change afterwards, so Enter sends
  // again only if the refusal was noticed; two equal patches prove it.
  (await import('../rows/edit')).storeOpenRows();
  await pass(500);
  key(box, 'Enter');
  await pass(500);
  expect(game.sent('knows.item')).toMatchObject(Array(2).fill({ patch: { text: 'Jun bakes bread' } }));
});

it('links only people whose name is known, and each once it is', async () => {
  const { game } = await startCompanion({
    before: (game) =>
      game.answer({ knows: [{ key: 'n0', what: 'Sora and Noah held hands', people: [SORA, FELIX] }] }),
  });
  const { openProfile, reloadCard } = await import('../../open-profile');
  openProfile(JUN);
  await toTab('Knows');
  // Both people are named in the item, but the name of the second is not known yet, so only the
  // first is linked.
  expect(read('#pf-knows-rows .pf-link')).toEqual(['Sora Kim']);
  // The name arrives later, and the next reload must turn it into a link.
  game.session({ known: { [FELIX]: { name: 'Noah Lee', group: 'friends' } } });
  await pass(50);
  reloadCard();
  expect(read('#pf-knows-rows .pf-link')).toEqual(['Sora Kim', 'Noah Lee']);
});
