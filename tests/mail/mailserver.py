"""A mail server for the tests: mailserver.py MODE CERTIFICATE KEY

It writes its port, then a line of JSON for each mail that it takes, and for each line that it was told before that was safe.
MODE is "good", "plain" (without encryption), "silent" (takes connections and says nothing) or "full" (refuses each mail)."""
import email, email.policy, json, logging, socket, ssl, sys, warnings
from aiosmtpd.controller import Controller
from aiosmtpd.smtp import SMTP, AuthResult

mode, certificate, key = sys.argv[1:]
logging.disable()  # what goes wrong here is what the tests want
warnings.simplefilter("ignore")


def say(what):
    print(json.dumps(what), flush=True)


def authenticate(server, session, envelope, mechanism, login):
    return AuthResult(success=login.login == b"shop@example.com" and login.password == "pässword".encode(), handled=False)


class Handler:
    async def handle_DATA(self, server, session, envelope):
        if mode == "full":
            return "552 The mailbox is full"
        mail = email.message_from_bytes(envelope.content, policy=email.policy.default)
        say({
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
        return "250 OK"


class Server(SMTP):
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
