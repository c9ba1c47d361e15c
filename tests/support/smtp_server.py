#!/usr/bin/python3
"""A mail server for tests: smtp_server.py FOLDER starttls|plain. Prints its port, and writes each letter as a
mail program would read it to FOLDER/NUMBER.json. It refuses mailboxes that begin with "nikt", hangs up
without an answer after a letter to "cisza", and ends with its input."""

import asyncio
import email
import email.policy
import hashlib
import json
import logging
import pathlib
import ssl
import subprocess
import sys
import warnings

from aiosmtpd.smtp import SMTP, AuthResult

folder, mode = pathlib.Path(sys.argv[1]), sys.argv[2]
logging.disable()
warnings.simplefilter("ignore")


class Mailbox:
    count = 0

    async def handle_RCPT(self, server, session, envelope, address, options):
        if address.startswith("nikt"):
            return "550 No such user"
        envelope.rcpt_tos.append(address)
        return "250 OK"

    async def handle_DATA(self, server, session, envelope):
        letter = email.message_from_bytes(envelope.content, policy=email.policy.default)
        self.count += 1
        (folder / "next").write_text(json.dumps({
            "envelope": " ".join(envelope.rcpt_tos),
            "head": {name: str(value) for name, value in letter.items()},
            "body": letter.get_body().get_content().replace("\r\n", "\n"),
            "files": {part.get_filename(): hashlib.md5(part.get_payload(decode=True)).hexdigest()
                      for part in letter.iter_attachments()}}))
        (folder / "next").rename(folder / f"{self.count:03}.json")
        if envelope.rcpt_tos[0].startswith("cisza"):
            server.transport.abort()
        return "250 OK"


def log_in(server, session, envelope, mechanism, given):
    return AuthResult(success=given.password.decode() == "Tajne 'hasło'", handled=False)


async def serve():
    subprocess.run(["openssl", "req", "-x509", "-newkey", "ec", "-pkeyopt", "ec_paramgen_curve:P-256", "-nodes",
                    "-subj", "/CN=localhost", "-addext", "subjectAltName=DNS:localhost",
                    "-keyout", folder / "key.pem", "-out", folder / "cert.pem"], check=True, capture_output=True)
    tls = ssl.create_default_context(ssl.Purpose.CLIENT_AUTH)
    tls.load_cert_chain(folder / "cert.pem", folder / "key.pem")
    mailbox, loop = Mailbox(), asyncio.get_running_loop()
    server = await loop.create_server(
        lambda: SMTP(mailbox, hostname="localhost", tls_context=tls if mode == "starttls" else None,
                     authenticator=log_in, auth_required=True, auth_require_tls=mode == "starttls"),
        "127.0.0.1", 0)
    print(server.sockets[0].getsockname()[1], flush=True)
    await loop.run_in_executor(None, sys.stdin.read)

asyncio.run(serve())
