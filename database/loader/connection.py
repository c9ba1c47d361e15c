"""How the commands of the server's administrator are told where the database is, and how they log in there."""

import getpass
import os
import pwd
import re
import sys
from pathlib import Path

from .account import authority_name
from .client import ACCESS_DENIED, MESSAGES, LoadError, Server, ServerError


def add_connection_options(parser):
    settings = os.environ.get("VEROLAN_CONFIG") or Path(
        os.environ.get("XDG_CONFIG_HOME") or Path.home() / ".config", "VEROLAN")
    place = parser.add_mutually_exclusive_group()
    place.add_argument("--socket", metavar="PLIK", help="gniazdo serwera na tym komputerze")
    place.add_argument("--host", metavar="NAZWA", help="serwer w sieci")
    add = parser.add_argument
    add("--port", type=int, metavar="NUMER", help="port serwera w sieci (3306)")
    add("--ssl-ca", metavar="PLIK", help="certyfikat urzędu, który podpisał certyfikat serwera w sieci: szyfruje połączenie")
    add("--user", default=pwd.getpwuid(os.getuid()).pw_name, metavar="KONTO",
        help="konto administratora serwera (%(default)s)")
    add("--database", type=database_name, default="verolan", metavar="NAZWA", help="nazwa bazy (%(default)s)")
    add("--settings", type=Path, default=Path(settings), metavar="KATALOG", help="ustawienia programu (%(default)s)")


def database_name(name):
    if not re.fullmatch(r"[A-Za-z0-9_]{1,50}", name):
        raise LoadError("Nazwa bazy może mieć tylko litery bez ogonków, cyfry i podkreślenia.")
    return name


def log_in(options):
    """The administrator's account; a password is asked for only when the server wants one."""
    place = {"socket": options.socket} if options.socket else {}
    if options.host:
        place = {"host": options.host, "port": options.port or 3306, "protocol": "tcp"}
        # A server that has once been verified is verified ever after, as the program does it.
        known = options.settings / authority_name(options.host)
        if options.ssl_ca and not os.path.isfile(options.ssl_ca):
            raise LoadError(f"Nie ma pliku {options.ssl_ca} (--ssl-ca).")
        if options.ssl_ca or known.exists():
            place["ssl-ca"] = options.ssl_ca or known
    server = Server(place, options.user)
    try:
        server.run("SELECT 1;")
    except ServerError as error:
        if error.code not in ACCESS_DENIED or not sys.stdin.isatty():
            raise
        server.password = getpass.getpass(f"Hasło konta {options.user} na serwerze bazy danych: ")
        server.run("SELECT 1;")
    # The client enciphers unasked where it can; we speak so only with a server that we can verify.
    if "host" in place and "ssl-ca" not in place and server.run("SELECT @@require_secure_transport;") == [["1"]]:
        raise LoadError(MESSAGES[3159])
    return server
