"""The database server, spoken to through its command-line client."""

import os
import re
import subprocess

# What people can do something about, in their own language.
MESSAGES = {
    1021: "Na dysku serwera bazy danych zabrakło miejsca.",
    1040: "Serwer bazy danych nie przyjmuje więcej połączeń.",
    1044: "To konto serwera nie ma uprawnień do założenia bazy.",
    1045: "Serwer bazy danych odrzucił konto albo hasło.",
    1114: "Na dysku serwera bazy danych zabrakło miejsca.",
    1142: "To konto serwera nie ma potrzebnych uprawnień.",
    1205: "Baza jest zajęta przez inne stanowiska. Spróbuj ponownie, gdy nikt nie pracuje.",
    1227: "To konto serwera nie ma uprawnień administratora.",
    1698: "Serwer bazy danych odrzucił konto albo hasło.",
    2002: "Serwer bazy danych nie odpowiada.",
    2003: "Serwer bazy danych nie odpowiada.",
    2005: "Nie ma serwera bazy danych o tej nazwie.",
    2006: "Połączenie z serwerem bazy danych zostało przerwane.",
    2013: "Połączenie z serwerem bazy danych zostało przerwane.",
    2026: "Nie udało się nawiązać szyfrowanego połączenia: serwer go nie oferuje albo jego certyfikat nie pasuje do "
          "nazwy serwera lub do pliku podanego w --ssl-ca.",
    3159: "Serwer bazy danych wymaga szyfrowanego połączenia. Podaj certyfikat jego urzędu certyfikacji (--ssl-ca).",
}
ACCESS_DENIED = (1045, 1698)
DEADLOCK = 1213


class LoadError(Exception):
    """A reason to stop that people are told as it stands."""


class ServerError(LoadError):
    """A refusal of the server, in Polish, with its own words after it."""

    def __init__(self, text):
        found = re.search(r"ERROR (\d+)", text)
        self.code = int(found.group(1)) if found else 0
        if self.code == 2026 and re.search(r"at line \d|unexpected eof", text):
            self.code = 2013  # it had been enciphered until the server went
        full = re.search(r"errno: (28|135)\b|error 28\b|No space left", text)
        message = MESSAGES[1021] if full else MESSAGES.get(self.code, "Serwer bazy danych zgłosił błąd.")
        super().__init__(message + "\n" + (text[found.start():] if found else text).strip())


def quoted(text):
    """A text as a literal of a statement."""
    return "'" + text.replace("\\", "\\\\").replace("'", "''") + "'"


class Server:
    """One account of a server. Its password stays in memory that only the client is shown."""

    def __init__(self, place, user, password=None):
        self.place, self.user, self.password = place, user, password

    def run(self, script, database=None):
        """Sends the statements and returns the rows they answer with, as texts."""
        with self.client(database) as client:
            out, errors = client.communicate("SET NAMES utf8mb4 COLLATE utf8mb4_polish_ci;\n" + script)
        if client.returncode:
            raise ServerError(errors)
        return [[unescaped(cell) for cell in line.split("\t")] for line in out.split("\n")[:-1]]

    def client(self, database=None):
        """The client itself, waiting for statements."""
        options = ["--batch", "--skip-column-names", "--unbuffered", "--comments", "--default-character-set=utf8mb4"]
        options += [f"--{name}={value}" for name, value in {**self.place, "user": self.user}.items()]
        if "ssl-ca" in self.place:
            options.append("--ssl-verify-server-cert")
        files = []
        if self.password is not None:
            files.append(os.memfd_create("client.cnf"))
            # The client passes over a file that others may write.
            os.fchmod(files[0], 0o600)
            secret = self.password.replace("\\", "\\\\").replace('"', '\\"')
            os.write(files[0], f'[client]\npassword="{secret}"\n'.encode())
            options.insert(0, f"--defaults-file=/dev/fd/{files[0]}")
        try:
            return subprocess.Popen(
                ["mariadb", *options, *([database] if database else [])],
                stdin=subprocess.PIPE, stdout=subprocess.PIPE, stderr=subprocess.PIPE, text=True, encoding="utf-8",
                pass_fds=files, env={**os.environ, "LC_ALL": "C.UTF-8"})
        finally:
            for file in files:
                os.close(file)


def unescaped(cell):
    """A cell as the server holds it; the client writes line breaks and tabs as \\n and \\t."""
    return re.sub(r"\\(.)", lambda found: {"n": "\n", "t": "\t", "0": "\0"}.get(found.group(1), found.group(1)), cell)
