/*
 * Shows a sign-in form and trades a correct e-mail and password for a code that the client picks
 * up from its own address. Both routes resolve the return address first, so neither a page nor a
 * redirect is made for a refused one. The form carries that address in a hidden field, which is
 * how it gets from the GET query to the POST body. A failed attempt draws the same form again with
 * the e-mail filled in, and a good one redirects.
 */
import { Refusal, type Answer, type CreateModule, type ServiceRequest } from '../http/module.ts';

/** The page on which a browser signs in. It goes back to the client with a code that works once. */
export const signInPage: CreateModule = (hosted) => ({
  routes: [
    {
      method: 'GET',
      path: '/sign-in',
      handle: ({ query }) => draw({ returnTo: returnAddressOf(query.get('return')) }),
    },
    {
      method: 'POST',
      path: '/sign-in',
      handle({ body }: ServiceRequest): Answer {
        // The address comes back from the browser in the form, so it passes the same check as on
        // GET.
        const returnTo = returnAddressOf(body.return);
        const email = String(body.email ?? '').trim();
        const user = hosted.userByEmail(email);
        // An unknown e-mail and a wrong password end in one branch, so the answer does not tell
        // which of them it was.
        if (!user || !hosted.isPasswordOf(user, String(body.password))) {
          return { ...draw({ returnTo, email, complaint: 'Wrong e-mail or password' }), status: 401 };
        }
        const code = hosted.tokens.createCode({ audience: 'user', subject: user.id, groupId: '' });
        // An older code in the address is replaced, while its other parameters, such as the state,
        // go back to the client unchanged.
        returnTo.searchParams.set('code', code);
        // A 303 makes the browser follow with a GET, so the form with the password is not posted
        // on to the client.
        return { status: 303, headers: { location: returnTo.href } };
      },
    },
  ],
});

/** Codes go to clients on this machine only. */
function returnAddressOf(text: unknown): URL {
  // The constructor throws on text that is no URL, so canParse comes first and a bad address ends
  // in the 400 below.
  const url = typeof text === 'string' && URL.canParse(text) ? new URL(text) : null;
  // The origin holds only scheme, host and port, and the pattern is anchored at both ends. Plain
  // http to localhost on port 5173 passes with whatever path and query, while https or a longer
  // host that merely begins with localhost does not.
  if (url && /^http:\/\/(localhost|127\.0\.0\.1)(:\d+)?$/.test(url.origin)) return url;
  throw new Refusal(400, { code: 'bad_request' });
}

function draw({ returnTo, email = '', complaint }: { returnTo: URL; email?: string; complaint?: string }): Answer {
  // The state belongs to the sign-in that this page ends.
  const registration = new URL(`/auth/signup${returnTo.search}`, returnTo);
  // The registration link is a URL object of its own, so the state stays in the address that the
  // form carries.
  registration.searchParams.delete('state');
  const page = `<!doctype html>
<html lang="en">
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width, initial-scale=1" />
  <title>Vortaxel - Sign In</title>
  <link rel="icon" href="/favicon.svg" />
  <style>${styles}</style>
  <form method="post" action="/sign-in">
    <img src="/favicon.svg" alt="" width="48" height="48" />
    <h1>Sign in to Vortaxel</h1>
    ${complaint ? `<p role="alert">${escapeHtml(complaint)}</p>` : ''}
    <input type="hidden" name="return" value="${escapeHtml(returnTo.href)}" />
    <label>E-mail<input name="email" type="email" autocomplete="username" required value="${escapeHtml(email)}" ${email ? '' : 'autofocus'} /></label>
    <label>Password<input name="password" type="password" autocomplete="current-password" required ${email ? 'autofocus' : ''} /></label>
    <button>Sign in</button>
    <nav>
      <a href="${escapeHtml(`${returnTo.origin}/auth/recover`)}">Forgot password?</a>
      <a href="${escapeHtml(registration.href)}">Registration</a>
    </nav>
  </form>
</html>`;
  return {
    body: Buffer.from(page),
    headers: { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store', 'x-frame-options': 'DENY' },
  };
}

const styles = `
  :root { color-scheme: light dark; --ground: #f1f1f4; --card: #fff; --line: #d4d5de; --text: #060a2d; --accent: #163498; }
  @media (prefers-color-scheme: dark) {
    :root { --ground: #343643; --card: #1d1d2c; --line: #525566; --text: #fff; --accent: #1d51fe; }
  }
  * { box-sizing: border-box; }
  body {
    display: grid; place-items: center; min-height: 100dvh; margin: 0; padding: 16px;
    background: var(--ground); color: var(--text); font: 16px/24px system-ui, sans-serif;
  }
  form {
    display: grid; gap: 16px; width: 100%; max-width: 400px; padding: 32px;
    border: 2px solid var(--line); border-radius: 10px; background: var(--card);
  }
  img { margin: 0 auto; }
  h1 { margin: 0 0 8px; font-size: 24px; line-height: 32px; text-align: center; }
  p { margin: 0; padding: 8px 12px; border-radius: 6px; background: #e11d0822; text-align: center; }
  label { display: grid; gap: 4px; font-size: 14px; }
  input, button { width: 100%; height: 48px; padding: 0 12px; border-radius: 10px; font: inherit; }
  input { border: 2px solid var(--line); background: none; color: inherit; font-size: 16px; }
  button { margin-top: 8px; border: none; background: var(--accent); color: #fff; font-weight: 600; cursor: pointer; }
  nav { display: flex; justify-content: space-between; font-size: 14px; }
  a { border-radius: 2px; color: inherit; text-underline-offset: 2px; }
  :focus-visible { outline: 2px solid #8a99cb; outline-offset: 2px; }
`;

/**
 * The keys must match the character class below, which is what lets the lookup there be asserted
 * as present.
 */
const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };
/**
 * One pass over the text keeps the ampersands it inserts from being escaped again. Single quotes
 * stay as they are, so values belong in double-quoted attributes, as in the page above.
 */
const escapeHtml = (text: string) => text.replace(/[&<>"]/g, (character) => entities[character]!);
