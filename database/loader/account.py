"""The program's account on the server, and the two files from which a workstation knows server and account."""

import configparser
import contextlib
import hashlib
import json
import os
import re
import secrets
import signal
import subprocess
from pathlib import Path

from .client import LoadError, Server, ServerError, quoted
from .privileges import OURS
from .privileges import WORKSTATIONS as NAME


class Account:
    """Keeps its password as long as the files are there and the server accepts it."""

    def __init__(self, server, settings):
        self.server, self.settings = server, settings
        self.hosts = {host for host, in server.run(f"SELECT Host FROM mysql.user WHERE User = {quoted(NAME)};")}
        # Whom the network lets in comes by the socket as well.
        self.host = "%" if "host" in server.place or "%" in self.hosts else "localhost"
        self.name = f"'{NAME}'@'{self.host}'"
        self.has_new_key = False
        self.key, self.credentials = settings / "verolan.key", settings / "verolan.ekg"

    def prepare(self, new_password=False):
        """Makes the account and its files where they are missing."""
        if self.hosts and self.host not in self.hosts and not new_password and not self.stored_password():
            self.refuse()  # another one for the network would shut out the stations that work by the present one
        if new_password or self.host not in self.hosts:
            self.admit(self.stored_password() if not new_password or self.follows_another() else None, new_password)
        password = self.stored_password()
        if not self.accepted(password):
            if not self.accepted("") and self.has_companies():
                self.refuse()  # whoever works with it would be shut out: other stations, or others at this one
            self.admit(password)
        if self.host == "%" and "localhost" in self.hosts:
            # The server would ask programs on its own machine for this one's password.
            self.server.run(f"DROP USER '{NAME}'@'localhost';")

    def has_companies(self):
        """Without any nobody works with the account, and an installation may begin anew."""
        return self.server.run("SELECT COUNT(*) FROM information_schema.TABLES WHERE TABLE_NAME = '_db_globals';") != [["0"]]

    def refuse(self):
        raise LoadError(
            f"Konto programu już istnieje. Skopiuj pliki {self.key.name} i {self.credentials.name} z działającego "
            f"stanowiska do {self.settings} albo nadaj nowe hasło (--new-password): pozostałe stanowiska dostaną je potem z "
            "tymi plikami.")

    def stored_password(self):
        """None without files that fit each other."""
        try:
            return json.loads(self.openssl("-d", self.credentials.read_text()))["password"]
        except (OSError, ValueError, KeyError, subprocess.CalledProcessError):
            return None

    def follows_another(self):
        """Whether the files have got their password by another server, as one folder serves all of them: then it is the
        new one here, too."""
        password = self.stored_password()
        return bool(password) and not self.accepted(password) and len(self.strangers()) < len(self.other_places())

    def other_places(self):
        """Where else the workstations connect to."""
        names = {"hostname": "host", "port": "port", "socket": "socket", "sslca": "ssl-ca"}
        connections = configparser.ConfigParser(interpolation=None, strict=False)
        connections.read(self.settings / "dbxconnections.ini", encoding="utf-8")
        places = []
        for name in connections.sections():
            place = {names[key]: value for key, value in connections.items(name) if key in names}
            if "ssl-ca" in place:
                place["ssl-ca"] = str(self.settings / place["ssl-ca"])
            if address(place) not in map(address, [self.server.place, *places]):
                places.append(place)
        return places

    def strangers(self):
        """Those among them that don't know the password of the files."""
        return [place for place in self.other_places() if not self.known_at(place)]

    def known_at(self, place):
        try:
            Server({**place, "connect-timeout": 5}, NAME, self.stored_password()).run("SELECT 1;")
            return True
        except ServerError:
            return False

    def accepted(self, password):
        return password is not None and [digest(password)] == self.server.run(
            f"SELECT authentication_string FROM mysql.user WHERE User = {quoted(NAME)} AND Host = {quoted(self.host)};")[0]

    def admit(self, password, replaces=False):
        """The server learns the password that this workstation uses on other servers, or else a new random one."""
        fresh = password or secrets.token_urlsafe(32)
        # The server is told the digest only, so that its logs hold no password.
        identified = f"{self.name} IDENTIFIED BY PASSWORD '{digest(fresh)}'"
        ready = []
        if not password:
            # Whatever keeps the files from being written comes before the server knows the password.
            self.settings.mkdir(mode=0o700, parents=True, exist_ok=True)
            key = written(self.key, secrets.token_urlsafe(48) + "\n")
            account = self.openssl("-e", json.dumps({"login": NAME, "password": fresh}), key)
            ready = [(key, self.key), (written(self.credentials, account), self.credentials)]
        # From here on to the files nothing may end this: a password that stands in no file would shut everybody out.
        held = signal.pthread_sigmask(signal.SIG_BLOCK, {signal.SIGINT, signal.SIGTERM, signal.SIGHUP})
        try:
            self.give(identified, ready, replaces or not password)
        finally:
            signal.pthread_sigmask(signal.SIG_SETMASK, held)

    def give(self, identified, ready, is_new):
        self.server.run(f"CREATE USER IF NOT EXISTS {identified}; ALTER USER {identified};")
        if is_new:
            # Whoever has come in with the former one would stay, and could give the account another. The server lists
            # somebody who is in the middle of a save under the account of the routine that runs for him.
            for connection, in self.server.run(f"SELECT ID FROM information_schema.PROCESSLIST WHERE USER IN {OURS};"):
                with contextlib.suppress(ServerError):  # it may have gone by itself
                    self.server.run(f"KILL {connection};")
        for file, name in ready:
            os.replace(file, name)
        self.has_new_key = is_new

    def sealed(self, ask):
        """The secret that is asked for, for the program alone: the server never learns the key."""
        if not os.access(self.key, os.R_OK):
            raise LoadError(f"Nie można odczytać pliku {self.key}. Skopiuj go z działającego stanowiska.")
        return self.openssl("-e", ask())

    def openssl(self, direction, text, key=None):
        command = ["openssl", "enc", direction, "-aes-256-cbc", "-pbkdf2", "-md", "sha256", "-base64", "-A",
                   "-pass", f"file:{key or self.key}"]
        return subprocess.run(command, input=text, capture_output=True, encoding="utf-8", check=True).stdout


def address(place):
    """Of a server: one machine may have several."""
    return f"{place['host']}:{place.get('port') or 3306}" if "host" in place else place.get("socket")


def digest(password):
    """As the server keeps it."""
    return password and "*" + hashlib.sha1(hashlib.sha1(password.encode()).digest()).hexdigest().upper()


def written(path, text):
    """A file beside it that is to take its place, never readable by others."""
    fresh = path.with_name(path.name + ".new")
    fresh.unlink(missing_ok=True)
    with open(os.open(fresh, os.O_WRONLY | os.O_CREAT | os.O_EXCL, 0o600), "w", encoding="utf-8") as file:
        file.write(text)
    return fresh


def authority_name(host):
    """Of the file in the settings folder that holds the certificate of the server's authority."""
    return f"ca-{host}.pem"


def write_connection(settings, name, place, database, usual):
    """One section of the file of connections, whatever it was called before; the others stay as they are. Without a name it
    keeps the one it has, or else gets the usual one."""
    authority = None
    if "ssl-ca" in place:
        # Beside the other files, so that it reaches the workstations with them.
        authority = authority_name(place["host"])
        settings.mkdir(mode=0o700, parents=True, exist_ok=True)
        (settings / authority).write_bytes(Path(place["ssl-ca"]).read_bytes())
    values = {"HostName": place.get("host"), "Port": place.get("port"), "Socket": place.get("socket"),
              "SSLCA": authority, "Database": database}
    path = settings / "dbxconnections.ini"
    old = path.read_text(encoding="utf-8") if path.exists() else ""
    where = {key: str(value) for key, value in values.items() if value and key != "SSLCA"}

    def place_of(section):
        known = dict(line.split("=", 1) for line in section.group().splitlines()[1:] if "=" in line)
        known.pop("SSLCA", None)
        return known

    def server_of(known):
        return known["HostName"], known.get("Port", "3306")

    sections = list(re.finditer(r"^\[([^\]\n]*)\][^\n]*\n(?:(?!\[)[^\n]*(?:\n|\Z))*", old, re.M))
    if not name:
        name = next((known.group(1) for known in sections if place_of(known) == where), None)
    if not name:
        name = usual
        while found := next((place_of(known) for known in sections if known.group(1) == name), None):
            is_same = found.get("Database", database) == database
            if is_same and "HostName" in found and "host" not in place:
                return  # by the network, as the workstations to which this folder is copied
            if is_same and ("HostName" not in found or server_of(found) == server_of(where)):
                break
            # Somebody may only be trying a copy there: his program must not go on with that one unasked.
            elsewhere = "innego serwera" if is_same else "innej bazy"
            name += f" ({place['host'] if is_same else database})"
        if name != usual:
            print(f"Połączenie „{usual}” prowadzi do {elsewhere} i takie zostaje. "
                  f"Tę bazę program pokaże przy starcie jako „{name}”.")
    section = f"[{name}]\n" + "".join(f"{key}={value}\n" for key, value in values.items() if value)
    kept = old
    for former in (known for known in sections if known.group(1) == name or place_of(known) == where):
        kept = kept.replace(former.group(), "")
        # An update run without the option must not take the protection away.
        if not authority and f"HostName={place.get('host')}\n" in former.group() and "\nSSLCA=" not in section:
            section += "".join(re.findall(r"^SSLCA=.*\n", former.group(), re.M | re.I))
    new = (kept.rstrip("\n") + "\n\n" if kept.strip() else "") + section
    if new != old:
        settings.mkdir(mode=0o700, parents=True, exist_ok=True)
        path.write_text(new, encoding="utf-8")
