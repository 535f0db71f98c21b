/*
 * Tests the life of a Nimbla link from the player's side: linking, waiting in line, keys that end
 * or are turned off, tier changes, data deletion and the qb edition's pasted key. The tests start
 * a host through start or open, queue answers or change the service with the maker levers, then
 * move time on with pass or until. They judge by page texts, the status banner, the saved settings
 * and the requests that the maker received. Answers queued with next are used up in order, so they
 * must be queued before the request that should meet them.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import type { MakerLevers } from '../../../sandbox/maker/levers';
import {
  changeBrain,
  fill,
  pass,
  read,
  screen,
  shown,
  startHost,
  tap,
  until,
} from '../../../tests/support/node';
import { CLOUD } from '../../ai/providers/cloud';
import type { Settings } from '../../core/records/settings-record';

const KEY = 'sk-sandbox-first';
/**
 * The key stands both at the top and under cloud. Tests that give the player an own provider
 * change just the top one, to tell the two apart.
 */
const LINKED: Settings = {
  provider: 'cloud',
  url: CLOUD.url,
  key: KEY,
  model: CLOUD.model,
  cloud: { key: KEY, tier: 'Nimbla AI Cloud' },
};
const NEWCOMER: Settings = { provider: 'own', url: '' };
const RECHECK_MS = 181_000;
const BAD_GATEWAY = { status: 502, body: '<html>Bad Gateway</html>' };
/**
 * Has status 200 but no JSON, like a login page in a hotel network. Code that trusts the status
 * alone would take it for the service's answer.
 */
const PROXY_PAGE = { status: 200, body: '<html>Sign in to this network</html>' };

type Options = Parameters<typeof startHost>[0];

async function start(settings: Settings, options?: Options) {
  // The tour counts as seen unless a test's settings say otherwise, since they are spread after
  // it.
  const host = await startHost({ settings: { tourSeen: true, ...settings }, ...options });
  const phone = host.globals.HalcyraPhone as Required<typeof host.globals.HalcyraPhone>;
  // Banner and cfg are functions, so a test sees the current value at each call and not the one
  // from the start.
  const banner = () => host.globals.HalcyraStatus.text();
  return { ...host, phone, banner, cfg: () => host.globals.HalcyraHost.cfg.get() };
}

async function open(page: 'patreon' | 'mydata' | 'ai', settings: Settings, options?: Options) {
  const host = await start(settings, options);
  await host.openApp();
  host.phone.open(page);
  // Gives the page time for the requests that it makes on opening.
  await pass(500);
  return host;
}

/**
 * Compares just the first match, and the whole text must be equal. Without ms, until uses its own
 * limit.
 */
const says = (selector: string, words: string, ms?: number) => until(() => read(selector)[0] === words, ms);

const isShown = (selector: string) => shown(selector).length > 0;

// The qb test stubs an environment variable, which would otherwise leak into whatever runs after
// it.
afterEach(() => void vi.unstubAllEnvs());

describe('linking', () => {
  it('outlasts an outage, stores the key, and shows no secret anywhere', async () => {
    const { maker, cfg, globals } = await open('patreon', NEWCOMER);
    // Three kinds of outage in a row: a 502, a dropped connection and a 404 that is only a web
    // page. None of them may end the linking, the last because the page doesn't speak for the
    // service.
    maker.next('/link/poll', BAD_GATEWAY, { hangUp: true }, { ...PROXY_PAGE, status: 404 });
    await tap('#pat-connect');
    await says('#link-status', 'Waiting for Nimbla to come back...', 13_000);
    maker.approve();
    await says('#link-title', 'Linked: Nimbla AI Cloud', 181_000);

    const key = cfg().cloud?.key ?? '';
    expect(cfg()).toMatchObject({ provider: 'cloud', url: CLOUD.url, key: expect.stringMatching(/^sk-/) });
    expect(maker.requests('/link/start')).toMatchObject([
      { method: 'POST', key: '', path: expect.stringMatching(/kind=fresh.*platform=game&reason=no_key$/) },
    ]);
    await tap('#link-done');
    await says('#us-msg-value', '0 of 1000');
    // The poll's token is as secret as the key, so it is cut from the request path to be searched
    // for as well.
    const token = maker.requests('/link/poll')[0]?.path.split('=')[1] ?? '';
    // The places where a secret could show up: the page with its attributes, the log and the
    // browser's storage.
    const visible = document.body.innerHTML + globals.HalcyraLog.text() + JSON.stringify({ ...localStorage });
    expect([key, token].filter((secret) => visible.includes(secret))).toEqual([]);
  });

  it("is not held up by the computer's clock, set back after a poll that came too fast", async () => {
    const { maker } = await open('patreon', NEWCOMER);
    // The 429 makes the next poll wait. That wait is what the clock change below tries to stretch.
    maker.next('/link/poll', { status: 429 });
    await tap('#pat-connect');
    await until(() => maker.requests('/link/poll').length === 1);
    await pass(1000);
    // Sets the clock back one hour. A wait measured against the wall clock would now last an hour
    // longer, while the next poll has to come within 15 seconds.
    vi.setSystemTime(Date.now() - 3_600_000);
    maker.next('/link/poll', { status: 200, body: { status: 'pending' } });
    await until(() => maker.requests('/link/poll').length === 2, 15_000);
    maker.approve();
    await says('#link-title', 'Linked: Nimbla AI Cloud', 15_000);
  });

  it('stops at Cancel, whatever is on its way', async () => {
    const { maker, cfg } = await open('patreon', NEWCOMER);
    // The key is on its way for two seconds, so Cancel is pressed between the request and its
    // answer.
    maker.next('/link/poll', { status: 200, body: { status: 'ready', key: 'sk-late' }, waitMs: 2000 });
    await tap('#pat-connect');
    await until(() => maker.requests('/link/poll').length === 1);
    await tap('#link-cancel');
    // Long enough for the late key to arrive and for another poll to go out, if Cancel had stopped
    // neither.
    await pass(10_000);
    expect([screen(), cfg().cloud?.key, maker.requests('/link/poll').length]).toEqual([
      'patreon',
      undefined,
      1,
    ]);
  });

  it('never replaces a key that works or is in doubt without asking', async () => {
    const { maker, phone } = await open('patreon', LINKED);
    const { linkStart } = await import('../../screens/account/state/sign-in');
    phone.open('link');
    // A 403 with a web page says nothing certain about the key, so it is in doubt rather than
    // dead.
    maker.next('/usage', { status: 403, body: '<html>Blocked</html>' });
    // Not awaited, because the flow waits for presses that the test makes further down.
    void linkStart(false);
    await says('#link-title', 'Nimbla could not check your key');
    await tap('#link-start');
    await says('#link-start', 'Link again anyway');
    await tap('#link-start');
    // Until the dialog is confirmed, no request to start a link may have gone out.
    expect([read('#cf-title'), maker.requests('/link/start')]).toEqual([['Replace your key?'], []]);
    await tap('#cf-yes');
    await says('#link-title', 'Sign in with Patreon');
    expect(maker.requests('/link/start')[0]?.path).toMatch(/kind=manual.*reason=user_pressed$/);
  });

  it('is greyed out from the second missed heartbeat until the service is back', async () => {
    const { maker } = await open('patreon', NEWCOMER, {
      before: ({ maker }) => maker.set({ health: 'down' }),
    });
    // One miss isn't enough: hbStep turns to down at the second in a row, so the state is still
    // unknown here.
    expect(isShown('#pat-down-note')).toBe(false);
    // hbEvery puts 45 to 55 seconds between beats while the service isn't down, so the second miss
    // falls within 56 seconds.
    await says('#pat-down-note', 'Nimbla is down right now. Back soon.', 56_000);
    await tap('#pat-connect');
    // The tap on the greyed button must leave the player on the page. Two requests are the two
    // missed beats.
    expect([screen(), maker.requests('/rules-version').length]).toEqual(['patreon', 2]);
    maker.set({ health: 'ok' });
    // While down, beats are 60 to 180 seconds apart, so 181 seconds covers the longest gap.
    await until(() => !isShown('#pat-down-note'), 181_000);
  });

  it('is over once the phone has linked, and an approval that comes late replaces nothing', async () => {
    const { maker, cfg, phone } = await open('patreon', NEWCOMER);
    await tap('#pat-connect');
    await says('#link-title', 'Sign in with Patreon');
    // The phone brings its own key while the game is still waiting for approval.
    phone.providerCloudSave({ key: 'sk-sandbox-second', tier: 'Nimbla AI Free' });
    await says('#link-title', 'Linked: Nimbla AI Free');
    maker.approve();
    await pass(10_000);
    // No poll at all was sent, so the late approval had no way to put its key over the phone's.
    expect([cfg().cloud?.key, maker.requests('/link/poll')]).toEqual(['sk-sandbox-second', []]);
  });

  it('keeps a place in line over a restart, and takes the seat by itself', async () => {
    const first = await open('patreon', { ...LINKED, key: '', cloud: {} });
    first.maker.set({ full: true });
    await tap('#pat-connect');
    await says('#link-title', 'Sign in with Patreon');
    first.maker.approve();
    // The page counts those ahead and the banner gives the player's own place, so two ahead is
    // place 3.
    await says('#pat-text', '2 people are ahead of you.');
    await pass(500);
    expect([screen(), first.banner()]).toEqual([
      'patreon',
      "You're in line (place 3). Nimbla will link you when a spot opens.",
    ]);

    // In Node the brain's sealed secrets do not outlast a start.
    const { maker, globals } = await first.restart({ settings: first.cfg() });
    // The first ask after the restart fails and the second brings the key, so the place in line
    // must also survive a failed ask.
    maker.next('/link/poll', BAD_GATEWAY, { status: 200, body: { status: 'ready', key: KEY, tier: 'beta' } });
    // A restart doesn't ask at once: nothing is polled in the first 30 seconds.
    await pass(30_000);
    expect(maker.requests('/link/poll')).toEqual([]);
    await until(() => globals.HalcyraStatus.text().startsWith('A seat opened'), 241_000);
    // The service's tier name beta is saved as the name shown to players, and linkWait is cleared
    // so that the waiting ends.
    expect(globals.HalcyraHost.cfg.get()).toMatchObject({
      key: KEY,
      linkWait: null,
      cloud: { tier: 'Nimbla AI Free' },
    });
    await pass(8400);
    expect(globals.HalcyraStatus.text()).toBe('');
  });
});

describe('a key that stops working', () => {
  const ended = (reason: string): Options => ({
    before({ maker }) {
      // Queued twice, because one refusal alone isn't believed.
      const refusal = { status: 401, body: { error: 'invalid_key', reason } };
      maker.next('/usage', refusal, refusal);
    },
  });

  it('says why after the second refusal, and stays saved', async () => {
    const { banner, cfg, globals, maker } = await start(LINKED, ended('replaced'));
    // The first refusal has come by now, and it is not yet shown to the player.
    expect(banner()).toBe('');
    await pass(RECHECK_MS);
    // A replaced key is kept and no rejoin is tried. That is for freed seats, as the tests below
    // show.
    expect([banner(), cfg().key, maker.requests('/usage?rejoin')]).toEqual([
      'This key was replaced · Settings > Patreon',
      KEY,
      [],
    ]);
    // The explanation must still give the known reason when the new check is answered by something
    // in between.
    maker.next('/usage', PROXY_PAGE);
    // Asked first and awaited after pass, because the answer needs the test's time to move on.
    const why = globals.HalcyraKeyWhy();
    await pass(100);
    expect(await why).toMatch(/^This key was replaced\. You linked on another device/);
  });

  it("wins a freed seat back without touching the player's own provider", async () => {
    // The player uses an own provider with its own key, while the Nimbla key is kept under cloud.
    const { maker, cfg, phone } = await start({
      ...LINKED,
      provider: 'own',
      url: 'https://home.test',
      key: 'mine',
    });
    void phone.usage();
    await pass(100);
    maker.endKey('seat_freed');
    await until(() => cfg().cloud?.key !== KEY, 30_000 + RECHECK_MS);
    // The rejoin is sent with the old Nimbla key and not with the player's own.
    expect(maker.requests('/usage?rejoin')).toMatchObject([{ key: KEY }]);
    expect(cfg()).toMatchObject({ provider: 'own', key: 'mine' });
    expect(phone.providerInfo()).toMatchObject({
      keyDead: false,
      news: expect.stringContaining('renewed it for you'),
    });
  });

  it("leaves the player's own provider its key when it is unlinked", async () => {
    const { phone, cfg } = await start({ ...LINKED, provider: 'own', url: 'https://home.test', key: 'mine' });
    phone.providerUnlink();
    expect(cfg()).toMatchObject({ key: 'mine', cloud: { key: '' } });
  });

  it('gives the rejoin three tries', async () => {
    const { maker, banner } = await start(LINKED, ended('seat_freed'));
    // These come after the two refusals, so they answer the rejoins: three failures, after which
    // no fourth try follows and the banner gives the reason.
    maker.next('/usage', BAD_GATEWAY, BAD_GATEWAY, BAD_GATEWAY);
    await pass(RECHECK_MS + 190_000);
    expect([maker.requests('/usage?rejoin').length, banner()]).toEqual([
      3,
      'Your seat was freed · Settings > Patreon',
    ]);
  });

  it('tells strikes from a paused membership, and keeps saying so through an outage until the unlink', async () => {
    const { maker, banner, phone, cfg } = await open('patreon', LINKED, {
      before: ({ maker }) => maker.set({ paused: true }),
    });
    expect(read('#pat-title')).toEqual(['Your Patreon membership is not active']);
    // The first round adds strikes to the pause, and strikes must win. The second takes the
    // service down, and the page, opened anew, must keep the verdict that it had.
    for (const change of [{ strikes: 3 }, { health: 'down' as const }]) {
      maker.set(change);
      await tap('#scr-patreon .back-btn');
      phone.open('patreon');
      await pass(500);
      expect([read('#pat-title')[0], banner()]).toEqual([
        'Access turned off',
        expect.stringContaining('three strikes'),
      ]);
    }
    await tap('#pat-again');
    await tap('#cf-yes');
    // Unlinking empties both copies of the key and takes the strikes off the page and the banner.
    expect([cfg().key, cfg().cloud?.key, isShown('#pat-strikes'), banner()]).toEqual([
      '',
      '',
      false,
      expect.not.stringContaining('strikes'),
    ]);
  });

  it('is watched while it is turned off: it may work again, or end', async () => {
    const { maker, banner, phone } = await open('patreon', LINKED, {
      before: ({ maker }) => maker.set({ strikes: 3 }),
    });
    // Opens settings and the chat list but not the Patreon page, so the change has to be noticed
    // without the player looking there.
    const look = async () => {
      await pass(61_000);
      phone.open('settings');
      phone.open('list');
      await pass(500);
    };
    maker.set({ strikes: 0 });
    await look();
    expect(banner()).toBe('');
    maker.set({ paused: true });
    await look();
    expect(banner()).toContain('membership is not active');
    maker.endKey('replaced');
    phone.open('patreon');
    await pass(500);
    expect(read('#pat-title, #pat-connect')).toEqual(['This key was replaced', 'Link Patreon again']);
  });

  it('offers a new link while an old key still runs, and starts none unasked', async () => {
    const { maker } = await open('patreon', LINKED, { before: ({ maker }) => maker.set({ lastDays: true }) });
    await tap('#pat-connect');
    await pass(1000);
    // The page offers the link and waits. The empty list shows that no request went out before a
    // press.
    expect([read('#link-start'), maker.requests('/link/start')]).toEqual([['Link again'], []]);
  });

  it("learns from the phone's ask that access is on again", async () => {
    const { maker, banner, phone } = await start(LINKED, {
      before: ({ maker }) => maker.set({ strikes: 3 }),
    });
    await until(() => banner().includes('three strikes'));
    maker.set({ strikes: 2 });
    // Both asks start together, as the phone may send them, and the second answer is the strikes.
    const answers = Promise.all([phone.usage(), phone.strikes()]);
    await pass(100);
    expect([(await answers)[1].body?.approved, banner()]).toEqual([2, '']);
  });

  type Host = Awaited<ReturnType<typeof start>>;

  it.each<[string, (host: Host) => unknown, string]>([
    [
      'the phone brings another',
      ({ phone }) => phone.providerCloudSave({ key: 'sk-next', tier: 'Nimbla AI Free' }),
      'Linked',
    ],
    ['the phone unlinks it', ({ phone }) => phone.providerUnlink(), 'Not linked'],
  ])('leaves nothing behind that was judged or said of it when %s', async (_, change, title) => {
    const news = 'Your waitlist place has ended. Link Patreon again to rejoin.';
    // News left from an earlier time, which must go together with the key that it was about.
    const host = await open('patreon', LINKED, {
      stored: { hc_pat_news: JSON.stringify({ text: news, at: Date.now() }) },
      before: ({ maker }) => maker.set({ strikes: 3 }),
    });
    // Two selectors but one text: while access is off, the stored news isn't shown.
    expect([read('#pat-title, #pat-news'), host.banner(), isShown('#pat-strikes')]).toEqual([
      ['Access turned off'],
      expect.stringContaining('three strikes'),
      true,
    ]);
    host.maker.set({ strikes: 0 });
    // A limit reached with the old key is one more thing judged of it, and it must not hold for
    // the next.
    (await import('../../ai/failures/limits')).setLimit(3600);
    expect(host.banner()).toContain('Message limit reached');
    await change(host);
    await pass(500);
    expect([read('#pat-title, #pat-news'), isShown('#pat-strikes')]).toEqual([[title], false]);
    // After a new key there is nothing left to say. After an unlink the banner asks for a link,
    // not about strikes or the limit.
    expect(host.banner()).toBe(
      title === 'Linked' ? '' : 'Nimbla AI needs a Patreon link. Settings > Patreon',
    );
    expect(host.phone.providerInfo()).toMatchObject({ keyDead: false, news: '' });
  });

  it('says why the next key is turned off too', async () => {
    const { banner, phone } = await start(LINKED, { before: ({ maker }) => maker.set({ strikes: 3 }) });
    await until(() => banner().includes('three strikes'));
    phone.providerUnlink();
    // The very same key is saved again, so the verdict has to be found and told anew although it
    // was told before.
    phone.providerCloudSave({ key: KEY, tier: 'Nimbla AI Cloud' });
    void phone.usage();
    await until(() => banner().includes('three strikes'));
  });

  it('takes no answer for the key that was saved after it was asked', async () => {
    const { maker, phone, cfg } = await start(LINKED);
    // Both answers are held back for a second, and the key is changed in the meantime.
    maker.next('/usage', { status: 200, body: { blocked: true, tier: 'beta' }, waitMs: 1000 });
    maker.next('/privacy/status', { status: 200, body: { status: 'deleted', scope: 'all' }, waitMs: 1000 });
    const late = Promise.all([phone.usage(), phone.privacy('status')]);
    phone.providerCloudSave({ key: 'sk-sandbox-second', tier: 'Nimbla AI Altavo' });
    await pass(1100);
    // The caller still gets the late answers as they came. What they say of the old key just isn't
    // applied to the new one, as the next check shows.
    expect(await late).toMatchObject([{ body: { blocked: true } }, { body: { status: 'deleted' } }]);
    expect([phone.providerInfo().keyDead, cfg().cloud]).toEqual([
      false,
      { key: 'sk-sandbox-second', tier: 'Nimbla AI Altavo' },
    ]);
  });
});

it("offers the tier's models, and takes Altavo back with its tier", async () => {
  const { maker, cfg, phone } = await open('patreon', LINKED, {
    before: ({ maker }) => maker.set({ tier: 'altavo-voice' }),
  });
  await tap('#pat-model-altavo');
  expect([cfg().model, isShown('#pat-model-altavo-check')]).toEqual(['nimbla-altavo', true]);
  // When the tier falls, the model that came with it must be given up too, or the player would
  // keep a choice that the page no longer offers.
  maker.set({ tier: 'cloud' });
  void phone.usage();
  await pass(100);
  expect([cfg().model, cfg().cloud?.tier, isShown('#pat-model-altavo')]).toEqual([
    CLOUD.model,
    'Nimbla AI Cloud',
    false,
  ]);
});

describe('a deletion', () => {
  // Sends a deletion request through the page and gives back the host while it waits for the
  // owner. The answer to that request can be replaced, for instance to delay it.
  async function requested(scope: '#pr-a' | '#pr-b', answer: Parameters<MakerLevers['next']>[1] = {}) {
    const host = await open('mydata', LINKED);
    host.maker.next('/privacy/delete-request', answer);
    // The request belongs to a save, so the save needs an id before it is sent.
    (await import('../../core/host-env')).saveState().hcSaveId = 'S1';
    const clearAll = vi.fn(async () => ({ ok: true, count: 1 }));
    changeBrain({ HalcyraBackup: { clearAll } });
    for (const control of ['#pr-request', scope, '#pr-local', '#pr-send', '#cf-yes']) await tap(control);
    await says('#pr-title', 'Waiting for the owner', 51_000);
    return { ...host, clearAll, chats: () => host.globals.HalcyraHost.threads.list().length };
  }

  it('of everything clears this PC once, and only after the service has done its part', async () => {
    const { maker, chats, clearAll, cfg, phone, sandbox, wf } = await requested('#pr-b');
    // Waiting alone clears nothing. The chats stay until the service reports its part as done.
    await pass(31_000);
    expect(chats()).toBeGreaterThan(0);
    const [chat] = Object.values(wf.state.convos ?? {});
    // Gives one chat a block with a reason. The reason quotes the chat, so it has to go while the
    // block remains.
    Object.assign(chat ?? {}, { block: { by: chat?.ids[1], why: 'what was said about the goose' } });
    maker.decide('deleted');
    // Two asks at the same moment both learn of the deletion, but just the first may clear.
    // clearAll is checked for a single call below.
    const answers = Promise.all([phone.privacy('status'), phone.privacy('status')]);
    await pass(1000);
    expect(await answers).toMatchObject([{ forgot: true, cleared: true }, { forgot: true }]);
    expect([chats(), clearAll.mock.calls, cfg().key, cfg().privacy?.done]).toEqual([0, [[false]], '', true]);
    expect(sandbox.savedState()).toHaveProperty('hcPrivCleared');
    // The block itself stands.
    const left = Object.values(sandbox.savedState().convos ?? {}).map(({ block }) => block);
    expect(left).toContainEqual({ by: chat?.ids[1] });
  });

  it("is not called cancelled on the word of a proxy's page", async () => {
    const { maker } = await requested('#pr-a');
    maker.next('/privacy/cancel', PROXY_PAGE);
    // The status asked for after the cancel gets the same page, so nothing real confirms a
    // cancellation.
    maker.next('/privacy/status', PROXY_PAGE);
    await tap('#pr-cancel');
    await pass(500);
    expect(read('#pr-title, #pr-note')).toEqual([
      'Waiting for the owner',
      "Nimbla can't be reached right now. Try again later.",
    ]);
  });

  it('clears the save that it was sent from and no other, whenever that is loaded', async () => {
    const { maker, chats, clearAll, cfg, sandbox } = await requested('#pr-b');
    const [state, count] = [sandbox.savedState(), chats()];
    // Loads the same state under another save id, so the chats are alike and the id alone tells
    // the saves apart.
    const load = (hcSaveId: string) => sandbox.loadSave('park', { ...state, hcSaveId });
    load('S2');
    maker.decide('deleted');
    await says('#pr-note', 'Load the save that you sent this request from to clear its chats.', 31_000);
    await pass(20_000);
    // The key is gone at once, whichever save is loaded, while the chats of the other save are
    // untouched.
    expect([cfg().key, chats()]).toEqual(['', count]);

    const talkChats = vi.fn(async () => []);
    changeBrain({ HalcyraChat: { talkChats } });
    // Another save is loaded in the middle of clearing. The save must be checked again after this
    // wait, or the chats of S2 would be wiped.
    talkChats.mockImplementationOnce(async () => {
      load('S2');
      return [];
    });
    load('S1');
    await pass(20_000);
    expect([talkChats.mock.calls.length, chats()]).toEqual([1, count]);

    // The debt is still open after the broken attempt, so loading S1 again pays it: one clearAll
    // and nothing left in clearOwed.
    load('S1');
    await until(() => chats() === 0, 20_000);
    await pass(1000);
    expect([clearAll.mock.calls.length, cfg().clearOwed]).toEqual([1, []]);
  });

  it('tries the chats again that were not cleared at first, also without the key', async () => {
    const { maker, chats, cfg, phone } = await requested('#pr-b');
    // The first step of clearing fails, so the chats must stay owed and not count as done.
    changeBrain({ HalcyraChat: { talkChats: () => Promise.reject(new Error('busy')) } });
    maker.decide('deleted');
    await until(() => read('#pr-note').join().startsWith('The chats on this PC are not cleared yet'), 31_000);
    // The key is already gone while chats remain, so the next tries have to work without it.
    expect([cfg().key, chats() > 0]).toEqual(['', true]);
    changeBrain({ HalcyraChat: { talkChats: async () => [] } });
    await until(() => chats() === 0 && read('#pr-note').length === 0, 31_000);

    phone.open('settings');
    phone.open('mydata');
    await pass(500);
    expect(read('#pr-title, #pr-note')).toEqual(['Done: your data was deleted']);
  });

  it('clears the chats too when the answer to the request was lost', async () => {
    // The answer takes 21 seconds and counts as lost, so the request is known from the status
    // alone.
    const { maker, chats } = await requested('#pr-a', { waitMs: 21_000 });
    expect(read('#pr-note')).toEqual([]);
    maker.decide('deleted');
    await until(() => chats() === 0, 31_000);
  });

  it('goes on saying why the service took no request', async () => {
    const { maker } = await open('mydata', LINKED);
    maker.next('/privacy/delete-request', { status: 429 });
    for (const control of ['#pr-request', '#pr-a', '#pr-send', '#cf-yes']) await tap(control);
    // Leaves time for later status checks, which must not wipe the reason from the page.
    await pass(65_000);
    expect(read('#pr-note')).toEqual(['Too many tries. Wait a minute.']);
  });

  it('clears no chats for a request made elsewhere, weeks after the one from here was lost', async () => {
    const { maker, globals } = await open('mydata', LINKED);
    maker.next('/privacy/delete-request', { hangUp: true });
    for (const control of ['#pr-request', '#pr-a', '#pr-local', '#pr-send', '#cf-yes']) await tap(control);
    await pass(40_000);
    // Twenty days ahead, far from the time of the request sent here, so the two can't be the same
    // one.
    const created = new Date(Date.now() + 20 * 86_400_000).toISOString();
    const later = (status: string) => ({
      status: 200,
      body: { status, request_id: 99, scope: 'data', created },
    });
    // The foreign request is seen pending first and deleted afterwards. Neither may be matched to
    // the lost one.
    maker.next('/privacy/status', later('pending'), later('deleted'), later('deleted'));
    await pass(95_000);
    expect(globals.HalcyraHost.threads.list().length).toBeGreaterThan(0);
  });
});

it('in the qb edition keeps a pasted key only once the service accepts it', async () => {
  // Set before the host starts, so that the app comes up as this edition.
  vi.stubEnv('NIMBLA_EDITION', 'qb');
  const { cfg, banner, maker } = await open('ai', { ...LINKED, key: '', cloud: {} });
  expect(banner()).toBe('Nimbla AI needs a key. Settings > AI text provider');
  await fill('#qb-key', 'sk-mistyped');
  await tap('#qb-connect');
  await says('#qb-status', 'Nimbla AI does not accept this key.');
  // A page instead of an answer leaves the same key unchecked, which gets another text than a
  // refusal, and it isn't saved either.
  maker.next('/usage', PROXY_PAGE);
  await tap('#qb-connect');
  await says('#qb-status', 'Nimbla could not check this key. Try again in a few minutes.');
  expect(cfg().key).toBe('');
  (await import('../../ai/failures/limits')).setLimit(3600);
  // Pasted with curly quotes and a zero-width space, all of which must be stripped: the saved key
  // has to equal KEY exactly.
  await fill('#qb-key', `“${KEY}\u200B”`);
  await tap('#qb-connect');
  await says('#qb-status', 'Connected.');
  // The limit set above belonged to the time before this key, so accepting the key lifts it.
  expect(banner()).not.toContain('Message limit reached');
  await until(() => read('#qb-usage .set-value')[0] === '0 of 1000' && banner() === '');
  expect(cfg()).toMatchObject({ key: KEY, cloud: { keyOk: true } });
});
