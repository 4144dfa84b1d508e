"""A mail server for the tests: mailserver.py MODE CERTIFICATE KEY

It writes its port, then a line of JSON for each mail that it takes, and for each line that it was told before that was safe.
MODE is "good", "plain" (without encryption), "silent" (takes connections and says nothing) or "slow" (thinks before each answer).
A login that it doesn't know is refused; that of talkative@ is repeated.
What becomes of a mail lies in its address: nobody@ is refused at once, full@ behind the mail, later@ in other words, soon@ only
the first time; virus@ is taken after a long look, lost@ never, and neither of the two hears a farewell. The connection breaks the first
time in the midst of a mail to half@, and when that to whole@ has arrived, but nobody has been told."""
import asyncio, base64, email, email.policy, json, logging, socket, ssl, sys, warnings
from aiosmtpd.controller import Controller
from aiosmtpd.smtp import SMTP, AuthResult

mode, certificate, key = sys.argv[1:]
logging.disable()  # what goes wrong here is what the tests want
warnings.simplefilter("ignore")


def say(what):
    print(json.dumps(what), flush=True)


def authenticate(server, session, envelope, mechanism, login):
    said = [login.password, base64.b64encode(login.password), base64.b64encode(b"\0" + login.login + b"\0" + login.password)[:-6]]
    return AuthResult(
        success=login.login == b"shop@example.com" and login.password == "pässword".encode(), handled=False,
        message="535 5.7.8 Wrong login: " + b" ".join(said).decode() if login.login.startswith(b"talkative@") else None)


heard = set()


def is_new(name):
    return name not in heard and not heard.add(name)


class Handler:
    async def handle_RCPT(self, server, session, envelope, address, options):
        if address.startswith("nobody@"):
            return "550-5.1.1 No such user.\r\n550 5.1.1 Ask the owner."
        envelope.rcpt_tos.append(address)
        return "250 OK"

    async def handle_DATA(self, server, session, envelope):
        name = envelope.rcpt_tos[0].split("@")[0]
        refusals = {"full": "552 The mailbox is full", "later": "451 Try again in an hour"}
        if name == "soon" and is_new(name):
            return refusals["later"]
        if name in refusals:
            return refusals[name]
        server.is_rude = name in ("virus", "lost")
        if server.is_rude:
            await asyncio.sleep(3 if name == "virus" else 3600)
        mail = email.message_from_bytes(envelope.content, policy=email.policy.default)
        say({
            "id": mail["message-id"],
            "headers": [name for name, value in mail.items()],
            "from": [envelope.mail_from, mail["from"].addresses[0].addr_spec, mail["from"].addresses[0].display_name],
            "to": envelope.rcpt_tos,
            "subject": mail["subject"],
            "date": mail["date"].datetime.isoformat(),
            "text": mail.get_body(("plain",)).get_content(),
            "html": mail.get_body(("html",)).get_content(),
            "files": {part.get_filename(): part.get_content().decode("latin-1") for part in mail.iter_attachments()},
            "defects": [str(defect) for part in mail.walk() for defect in part.defects],
        })
        if name == "whole" and is_new(name):
            server.transport.abort()
        return "250 OK"


class Server(SMTP):
    is_rude = False

    async def smtp_DATA(self, argument):
        if self.envelope.rcpt_tos[0].startswith("half@") and is_new("half"):
            await self.push("354 Go on")
            await self._reader.readexactly(1000)
            return self.transport.abort()
        await super().smtp_DATA(argument)

    async def push(self, status):
        if mode == "slow":
            await asyncio.sleep(0.8)
        await super().push(status)

    async def smtp_QUIT(self, argument):
        if self.is_rude:
            await asyncio.sleep(3600)
        await super().smtp_QUIT(argument)

    async def smtp_AUTH(self, argument):
        if not self._tls_protocol:
            say({"said openly": argument})
        await super().smtp_AUTH(argument)


class OpenController(Controller):
    def factory(self):
        return Server(self.handler, **self.SMTP_kwargs)


with socket.socket() as free:
    free.bind(("127.0.0.1", 0))
    port = free.getsockname()[1]

if mode == "silent":
    listening = socket.create_server(("127.0.0.1", port))
else:
    options = {"authenticator": authenticate, "auth_required": True, "auth_require_tls": False}
    if mode != "plain":
        options["tls_context"] = ssl.create_default_context(ssl.Purpose.CLIENT_AUTH)
        options["tls_context"].load_cert_chain(certificate, key)
    OpenController(Handler(), hostname="127.0.0.1", port=port, **options).start()
say(port)
sys.stdin.read()  # until the test ends
