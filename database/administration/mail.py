"""The mailboxes that the program sends from, and the letters that wait in its queue."""

import getpass
import re
import sys

from .commands import CREATED, SETTINGS, Refusal, command, find, is_mail, line, show, sql
from .people import Holder, groups, logins, new_key

SENDER = 10  # RecType of a mailbox
LONGEST_PASSWORD = 120  # bytes


def server_of(typed):
    found = re.fullmatch(r"([A-Za-z0-9.-]{1,255})(?::([0-9]{1,5}))?", typed)
    if not found or not 0 < int(found[2] or 587) < 65536:
        raise Refusal(f"„{typed}” nie jest serwerem poczty. Przykład: smtp.firma.pl:587.")
    return found[1], int(found[2] or 587)


def asked_password():
    password = getpass.getpass("Hasło do poczty: ") if sys.stdin.isatty() else sys.stdin.readline().rstrip("\n")
    if not 0 < len(password.encode()) <= LONGEST_PASSWORD:
        raise Refusal(f"Hasło musi mieć od 1 do {LONGEST_PASSWORD} bajtów.")
    return password


def mailboxes(company):
    return dict(company.rows("SELECT mail, GUID FROM user_account WHERE RecType = ?", SENDER))


@command("poczta")
def list_mail(company):
    """Konta nadawców i wiadomości, które czekają w kolejce albo nie zostały wysłane."""
    show(("Adres", "Czyj", "Serwer", "Login", "Opis"), company.rows("""
        SELECT a.mail, IF(a.osobaGUID = 'ALL', 'firma', IFNULL(o.idnuser, '')), CONCAT(s.serverName, ':', s.serverPort),
               a.login, a.opis
        FROM user_account a JOIN servers s ON s.GUID = a.ServerGUID LEFT JOIN osoby o ON o.GUID = a.osobaGUID
        WHERE a.RecType = ? ORDER BY a.mail""", SENDER))
    print()
    show(("Zlecono", "Do", "Temat", "Stan", "Błąd"), company.rows("""
        SELECT created_at, adres, IFNULL(opis, ''), IF(`status` = 9, 'nie wysłano', 'czeka'), IFNULL(blad, '')
        FROM com_mailer_queue WHERE `status` <> 2 ORDER BY idn DESC LIMIT 50"""))


@command("nadawca ADRES firma|LOGIN|GRUPA SERWER[:PORT] [LOGIN-POCZTY|-] [OPIS]")
def set_sender(company, address, owner, server, login="", description=""):
    """Zakłada albo zmienia konto, z którego wysyła pocztę firma, jedna osoba lub grupa, i pyta o jego hasło.
    Login poczty to zwykle sam adres; „-” oznacza serwer, który go nie żąda. Opis „eFV” wskazuje konto e-faktur.
    Połączenie jest zawsze szyfrowane: na porcie 465 od początku, na innych przez STARTTLS."""
    if not is_mail(line(address, "Adres", 255)):
        raise Refusal(f"„{address}” nie jest adresem e-mail.")
    holder = find("loginu ani grupy", owner, {**logins(company), **groups(company), "firma": Holder("ALL", "firma")})
    host, port = server_of(server)
    login = "" if login == "-" else line(login or address, "Login poczty", 100)
    description = description and line(description, "Opis", 255)
    known = mailboxes(company).get(address)
    key = known or new_key()
    password = company.workstation.sealed(asked_password) if login else ""
    statements = (
        sql("REPLACE INTO servers (GUID, Nazwa, serverName, serverPort) VALUES (?, ?, ?, ?)", key, host, host, port)
        + sql("REPLACE INTO user_account (GUID, RecType, mail, osobaGUID, login, haslo, opis, ServerGUID) "
              "VALUES (?, ?, ?, ?, ?, ?, ?, ?)", key, SENDER, address, holder.key, login, password, description, key))
    company.change(statements, f"Nadawca {address} ({holder.name}) wysyła przez {host}:{port}.", SETTINGS,
                   "user_account", key, *([] if known else [CREATED]))


@command("usun-nadawce ADRES")
def remove_sender(company, address):
    """Usuwa konto nadawcy razem z jego hasłem."""
    key = find("nadawcy", address, mailboxes(company))
    company.change(sql("DELETE FROM user_account WHERE GUID = ?", key) + sql("DELETE FROM servers WHERE GUID = ?", key),
                   f"Usunięto nadawcę {address}.", SETTINGS, "user_account", key)
