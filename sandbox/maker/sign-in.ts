/*
 * Answers the routes that link a client to a member account by a short code. Starting pushes a
 * pending sign-in with a code and a poll token, posting the form moves that entry to approved, and
 * a later poll trades it for a key and marks it delivered. The routes share nothing but the books,
 * so each step depends on the stage the one before it left there.
 */
import { CLOUD } from '../../src/ai/providers/cloud';
import { type Books, issueKey, type SignIn } from './books';
import { type Answer, ok, page, type Routes } from './route';

const EXPIRES_S = 900;
/**
 * The status is the same word a non-member gets; only the waitlisted flag and the figures tell the
 * two answers apart.
 */
const IN_LINE = {
  status: 'no-membership',
  waitlisted: true,
  message: 'Every seat is taken right now. Link from the game to wait in line for one.',
  position: 3,
  present: 5,
  in_line: 12,
  poll_again_s: 60,
};

function newSignIn(books: Books, stage: SignIn['stage']): SignIn {
  // Counts from the length of the list, so the first code is NMBL-1001 and the third NMBL-1003.
  // Codes stay unique only while entries are not taken out singly.
  const code = `NMBL-${1001 + books.signIns.length}`;
  const signIn = { code, token: crypto.randomUUID(), stage };
  books.signIns.push(signIn);
  return signIn;
}

/**
 * Issues a key on every call, so both callers check membership and free seats first.
 */
const seat = (books: Books): Answer => ok({ status: 'ready', key: issueKey(books), tier: books.tier });

/** A member whose seat was freed gets it back, or a place in line, without signing in. */
export function rejoin(books: Books, key: string): Answer {
  // A missing membership outranks whatever is recorded for the key.
  const reason = books.member ? books.ended.get(key) : 'membership_ended';
  if (reason !== 'seat_freed') return ok({ status: 'denied', reason });
  // The entry starts out approved, so polling with its token gives a key as soon as a seat is
  // free, with no code to type.
  return books.full ? ok({ ...IN_LINE, poll_token: newSignIn(books, 'approved').token }) : seat(books);
}

/**
 * Typed codes are forgiven spaces and case, so " nmbl-1001 " finds NMBL-1001. Null matches
 * nothing, and an approved code is no longer found.
 */
const withCode = (books: Books, code: string | null) =>
  books.signIns.find((signIn) => signIn.code === code?.trim().toUpperCase() && signIn.stage === 'pending');

const approvalForm = (words: string, code = '') =>
  page(
    'Link Nimbla',
    `<p>${words}</p><form method="post" action="link">
      <input name="code" value="${code}" aria-label="Code" placeholder="Your code"><button>Approve</button>
    </form>`,
  );

export const SIGN_IN: Routes = {
  'POST /link/start'({ books }) {
    const { code, token } = newSignIn(books, 'pending');
    return ok({
      user_code: code,
      poll_token: token,
      open_url: `${CLOUD.url}/link?code=${code}`,
      expires_in: EXPIRES_S,
    });
  },

  'GET /link/poll'({ books, query }) {
    const signIn = books.signIns.find(({ token }) => token === query.get('poll_token'));
    if (!signIn) return { status: 404, body: { status: 'expired' } };
    // After delivery this answers "delivered" without a key, so one token yields one key.
    if (signIn.stage !== 'approved') return ok({ status: signIn.stage });
    // Here and when full the stage stays approved, so the same token can succeed on a later poll.
    if (!books.member) return ok({ status: 'no-membership' });
    if (books.full) return ok(IN_LINE);
    signIn.stage = 'delivered';
    return seat(books);
  },

  'GET /link': ({ books, query }) =>
    approvalForm('This page stands in for signing in as a member.', withCode(books, query.get('code'))?.code),

  'POST /link'({ books, body }) {
    const signIn = withCode(books, new URLSearchParams(body).get('code'));
    if (!signIn) return approvalForm('That code is not waiting to be approved.');
    signIn.stage = 'approved';
    return page('Approved', '<p>Go back to Nimbla. It finishes by itself.</p>');
  },
};
