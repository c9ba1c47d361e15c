"""What the commands of `admin` share: their list, the company they work on, names, kinds of values and tables."""

import difflib
import getpass
import inspect
import platform
import re
import unicodedata
from datetime import datetime

from loader.client import LoadError, quoted

COMMANDS = {}
# Places and actions of the activity log.
SETTINGS, PERSONS, GROUPS = 301, 1010, 1030
CREATED, CHANGED = 2, 5


class Refusal(LoadError):
    """What was asked for cannot be done; nothing has been changed."""


def command(usage):
    """Makes a function a command. The usage begins with its name; the function's description is its help."""
    def register(function):
        function.usage = usage
        COMMANDS[usage.split()[0]] = function
        return function
    return register


def choose_command(name, arguments):
    """The command, when the arguments fit it. They are never repeated: somebody may have typed a password."""
    function = find("polecenia", name, COMMANDS)
    try:
        inspect.signature(function).bind(None, *arguments)
    except TypeError:
        raise Refusal(f"Użycie: {function.usage}\n{inspect.getdoc(function)}") from None
    return function


def literal(value):
    return quoted(value) if isinstance(value, str) else "NULL" if value is None else str(int(value))


def sql(text, *values):
    """A statement with the values in the places of its question marks."""
    parts = text.split("?")
    return "".join(part + value for part, value in zip(parts, [*map(literal, values), ";\n"], strict=True))


class Company:
    """The database of one company."""

    def __init__(self, server, database, workstation):
        self.server, self.database, self.workstation = server, database, workstation

    def rows(self, text, *values):
        return self.server.run(sql(text, *values), self.database)

    def change(self, statements, report, place, table, key, action=CHANGED):
        """Makes the change and its entry in the activity log, both or neither, and tells of it."""
        entry = sql("INSERT INTO log (useridn, miejsce, czynnosc, table_link, guidlink, ip, info, sessionid) "
                    "VALUES (LEFT(?, 64), ?, ?, ?, LEFT(?, 100), ?, ?, CONNECTION_ID())",
                    f"verolan-admin ({self.server.user})", place, action, table, str(key),
                    f"{platform.node()} {getpass.getuser()}", report)
        self.server.run(f"START TRANSACTION;\n{statements}{entry}COMMIT;", self.database)
        print(printable(report))


# ---- Names

def simple(name):
    """As somebody would type it in a hurry."""
    letters = unicodedata.normalize("NFD", name.casefold().replace("ł", "l").replace("\\", "/"))
    return "".join(letter for letter in letters if not unicodedata.combining(letter))


def find(what, name, known):
    """What a dictionary holds under a name, whatever its case and accents; an unknown one is refused with the nearest."""
    wanted = simple(name)
    same = [name] if name in known else [key for key in known if simple(key) == wanted]
    if len(same) == 1:
        return known[same[0]]

    def likeness(key):
        texts = (simple(key), simple(key).rpartition("/")[2])
        return max(difflib.SequenceMatcher(None, wanted, text).ratio() for text in texts) + (wanted in texts[0]) / 2

    ranked = sorted(known, key=likeness, reverse=True)
    nearest = [key for key in ranked[:5] if likeness(key) >= 0.6] or ranked[:3]
    hint = f"Najbliższe: {', '.join(nearest)}." if nearest else "Ten słownik jest jeszcze pusty; uzupełnij go w programie."
    raise Refusal(printable(f"Nie ma {what} „{name}”. {hint}"))


def containing(fragment, rows):
    return [row for row in rows if simple(fragment) in simple(" ".join(row))]


# ---- Kinds of values: each turns what was typed into what is stored, or refuses it.

def yes_or_no(typed):
    answers = {"tak": 1, "1": 1, "nie": 0, "0": 0}
    if typed.lower() not in answers:
        raise Refusal(f"Oczekiwano „tak” albo „nie”, a nie „{typed}”.")
    return answers[typed.lower()]


def whole_number(typed):
    if not re.fullmatch(r"-?[0-9]+", typed) or abs(int(typed)) >= 2 ** 31:
        raise Refusal(f"„{typed}” nie jest liczbą całkowitą od -2147483647 do 2147483647.")
    return int(typed)


def fraction(typed):
    if not re.fullmatch(r"-?[0-9]{1,15}([.,][0-9]{1,15})?", typed):
        raise Refusal(f"„{typed}” nie jest liczbą. Przykład: 12,5.")
    return typed.replace(",", ".")


def moment(typed, forms, example):
    for form in forms:
        try:
            return datetime.strptime(typed, form)
        except ValueError:
            pass
    raise Refusal(f"„{typed}” nie jest {example}.")


def day(typed):
    return moment(typed, ("%Y-%m-%d", "%d.%m.%Y"), "datą. Przykład: 2026-01-31").date().isoformat()


def hour(typed):
    return moment(typed, ("%H:%M", "%H:%M:%S"), "godziną. Przykład: 14:30").time().isoformat()


def is_mail(typed):
    return re.fullmatch(r"[^@\s]+@[^@\s]+\.[^@\s]+", typed)


def line(typed, what, longest):
    if not typed.strip() or len(typed) > longest or not typed.isprintable():
        raise Refusal(f"{what}: oczekiwano od 1 do {longest} znaków w jednym wierszu.")
    return typed.strip()


# ---- Showing

def printable(text):
    """Texts of the database were typed by anybody; they must not steer the terminal."""
    return "".join(sign if sign.isprintable() else " " for sign in text)


def said(flag):
    return "tak" if int(flag) else "nie"


def show(titles, rows):
    table = [[printable(cell) for cell in row] for row in (titles, *rows)]
    widths = [max(map(len, column)) for column in zip(*table)]
    for row in table:
        print("  ".join(cell.ljust(width) for cell, width in zip(row, widths)).rstrip())
    if not rows:
        print("(brak)")
