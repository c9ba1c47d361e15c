"""The first administrator of a company's new database."""

import getpass
import hashlib
import re
import sys
from pathlib import Path

from .client import LoadError, quoted


def first_administrator():
    """Asks who will let everybody else in; gives the statements that write it down."""
    if not sys.stdin.isatty():
        raise LoadError("Nowa baza potrzebuje pierwszego administratora. Uruchom program w terminalu, żeby go podać, "
                        "albo weź firmę przykładową (--sample).")
    answers = {"company": ask("Nazwa firmy"), "name": ask("Imię administratora"), "surname": ask("Nazwisko"),
               "login": ask("Login", r"\w[\w.@-]{0,63}"), "password": hashlib.md5(new_password().encode()).hexdigest()}
    values = ", ".join(f"@{name} = {quoted(value)}" for name, value in answers.items())
    return f"SET {values};\n" + Path(__file__).with_suffix(".sql").read_text()


def ask(question, form="(?s).+"):
    while not re.fullmatch(form, answer := input(f"{question}: ").strip()):
        if answer:
            print("Nazwa może mieć do 64 liter, cyfr i znaków . _ - @, bez odstępów.")
    return answer


def new_password():
    """The rule is that of the program: eleven characters with a capital, a small letter, a digit and another sign."""
    while True:
        password = getpass.getpass("Hasło: ")
        if len(password) < 11 or not all(re.search(kind, password) for kind in (r"[^\W\d_]", r"\d", r"[\W_]")) \
                or password in (password.lower(), password.upper()):
            print("Hasło musi mieć co najmniej 11 znaków, a wśród nich wielką i małą literę, cyfrę i znak specjalny.")
        elif getpass.getpass("Powtórz hasło: ") != password:
            print("Hasła się różnią.")
        else:
            return password
