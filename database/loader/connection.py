"""How the commands of the server's administrator are told where the database is, and how they log in there."""

import getpass
import os
import pwd
import re
import sys

from .client import ACCESS_DENIED, LoadError, Server, ServerError


def add_connection_options(parser):
    place = parser.add_mutually_exclusive_group()
    place.add_argument("--socket", metavar="PLIK", help="gniazdo serwera na tym komputerze")
    place.add_argument("--host", metavar="NAZWA", help="serwer w sieci")
    add = parser.add_argument
    add("--port", type=int, metavar="NUMER", help="port serwera w sieci (3306)")
    add("--ssl-ca", metavar="PLIK", help="certyfikat urzędu, który podpisał certyfikat serwera w sieci: szyfruje połączenie")
    add("--user", default=pwd.getpwuid(os.getuid()).pw_name, metavar="KONTO",
        help="konto administratora serwera (%(default)s)")
    add("--database", type=database_name, default="verolan", metavar="NAZWA", help="nazwa bazy (%(default)s)")


def database_name(name):
    if not re.fullmatch(r"[A-Za-z0-9_]{1,50}", name):
        raise LoadError("Nazwa bazy może mieć tylko litery bez ogonków, cyfry i podkreślenia.")
    return name


def log_in(options):
    """The administrator's account; a password is asked for only when the server wants one."""
    place = {"socket": options.socket} if options.socket else {}
    if options.host:
        place = {"host": options.host, "port": options.port or 3306, "protocol": "tcp"}
        place.update({"ssl-ca": options.ssl_ca} if options.ssl_ca else {})
    server = Server(place, options.user)
    try:
        server.run("SELECT 1;")
    except ServerError as error:
        if error.code not in ACCESS_DENIED or not sys.stdin.isatty():
            raise
        server.password = getpass.getpass(f"Hasło konta {options.user} na serwerze bazy danych: ")
        server.run("SELECT 1;")
    return server
