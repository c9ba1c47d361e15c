"""Logins, groups and their rights."""

import contextlib
import hashlib
import re
import secrets
import uuid
from collections import namedtuple

from loader.client import ServerError

from .commands import (CREATED, GROUPS, PERSONS, Refusal, command, containing, find, is_mail, line, said, show,
                       simple, sql, whole_number, yes_or_no)

Holder = namedtuple("Holder", "key name")
Right = namedtuple("Right", "name caption levels")
ONE_TIME_HOURS = 72
# The right whose level counts for all those about which nothing is said.
OTHERS = "*"


def holders(company, query):
    return {name: Holder(key, name) for key, name in company.rows(query)}


def logins(company):
    return holders(company, "SELECT a.osobaGUID, a.login FROM _user_accounts a "
                            "JOIN osoby o ON o.GUID = a.osobaGUID WHERE o.deleted = 0")


def groups(company):
    """Access groups only: any clerk can make a team, and name it like one of them."""
    return holders(company, "SELECT GUID, idnuser FROM osoby "
                            "WHERE rodzaj = 0 AND user_type <> 0 AND deleted = 0 AND idnuser <> ''")


def new_key():
    return f"{{{uuid.uuid4()}}}".upper()


def new_name(company, name, of_group=False):
    """Logins and groups are named in the same places, so no two of them may sound alike. What stands on a person's card is
    kept for his own login."""
    if not re.fullmatch(r"\w[\w.@-]{0,63}", name):
        raise Refusal("Nazwa może mieć do 64 liter, cyfr i znaków . _ - @, bez odstępów.")
    taken = company.rows("SELECT login FROM _user_accounts UNION SELECT idnuser FROM osoby WHERE rodzaj = 0 OR ?", of_group)
    for (other,) in taken:
        if simple(name) == simple(other):
            raise Refusal(f"Login albo grupa „{other}” już istnieje.")
    return name


def join(group, person):
    return sql("INSERT INTO grupy_osob (grupaGUID, osobaGUID) VALUES (?, ?) "
               "ON DUPLICATE KEY UPDATE osobaGUID = osobaGUID", group, person)


# ---- Logins

def one_time_password(person):
    """A password that is easy to read out, and the statement after which no other lets the person in."""
    password = "-".join("".join(secrets.choice("abcdefghjkmnpqrstuvwxyz23456789") for _ in range(4)) for _ in range(3))
    return password, sql(
        "UPDATE _user_accounts SET haslo_md5 = MD5(RANDOM_BYTES(32)), haslo_data = CURRENT_DATE, haslo_raz_md5 = ?, "
        "haslo_raz_do = NOW() + INTERVAL ? HOUR, proby = 0, blokada_do = NULL WHERE osobaGUID = ?",
        hashlib.md5(password.encode()).hexdigest(), ONE_TIME_HOURS, person)


def change_and_end_sessions(company, person, statements, report):
    """Programs ask for a password at their next statement, and keep what is on the screen."""
    connections = company.rows("SELECT p.ID FROM _db_logons l JOIN information_schema.PROCESSLIST p ON p.ID = l.Con_ID "
                               "WHERE l.log_USER_GUID = ? AND l.state <> 9 AND p.USER LIKE 'verolan%'", person.key)
    ended = sql("UPDATE _db_logons SET state = 9, logoff_at = NOW() WHERE log_USER_GUID = ? AND state <> 9", person.key)
    company.change(statements + ended, report, PERSONS, "osoby", person.key)
    for connection, in connections:
        with contextlib.suppress(ServerError):  # it may have gone by itself
            company.server.run(f"KILL {connection};")


def tell_password(password):
    print(f"Hasło jednorazowe: {password}\nJest ważne {ONE_TIME_HOURS} godziny; po zalogowaniu trzeba nadać własne.")


def keep_an_administrator(company, person):
    working = company.rows("SELECT o.GUID FROM osoby o JOIN _user_accounts a ON a.osobaGUID = o.GUID "
                           "WHERE o.administrator = 1 AND o.deleted = 0 AND o.nieaktywny = 0 AND a.nieaktywne = 0")
    if working == [[person.key]]:
        raise Refusal(f"{person.name} to jedyny administrator programu. Najpierw wyznacz innego.")


@command("loginy")
def list_logins(company):
    """Wszystkie loginy z ich stanem i grupami."""
    show(("Login", "Osoba", "Stan", "Administrator", "E-mail", "Grupy"), company.rows("""
        SELECT a.login, CONCAT(o.Imie1, ' ', o.Nazwisko),
               CASE WHEN a.nieaktywne THEN 'zablokowany' WHEN o.nieaktywny THEN 'osoba nieaktywna'
                    WHEN a.blokada_do > NOW() THEN CONCAT('zablokowany do ', a.blokada_do) ELSE 'czynny' END,
               IF(o.administrator, 'tak', ''), a.mail,
               IFNULL((SELECT GROUP_CONCAT(g.idnuser ORDER BY g.idnuser SEPARATOR ', ')
                       FROM grupy_osob m JOIN osoby g ON g.GUID = m.grupaGUID AND g.rodzaj = 0 AND g.GUID <> 'ALL'
                       WHERE m.osobaGUID = o.GUID AND g.user_type <> 0), '')
        FROM _user_accounts a JOIN osoby o ON o.GUID = a.osobaGUID WHERE o.deleted = 0 ORDER BY a.login"""))


@command("dodaj LOGIN IMIĘ NAZWISKO [GRUPA...]")
def add_login(company, login, name, surname, *group_names):
    """Zakłada login i podaje jego hasło jednorazowe. Bez grupy i praw login nie może niczego.
    Kto jest już w ewidencji osób, temu daj login równy jego identyfikatorowi: nie powstanie drugi raz."""
    login, name, surname = new_name(company, login), line(name, "Imię", 64), line(surname, "Nazwisko", 100)
    known = groups(company)
    last = simple(surname.split()[-1])
    group = next((group for group in known if simple(group) == last), None)
    if group and not group_names and " " in name + surname:
        raise Refusal(f"„{group}” to grupa. Imię i nazwisko podaj osobno, bez wspólnego cudzysłowu.")
    chosen = [find("grupy", group, known) for group in group_names]
    registered = company.rows("""
        SELECT GUID, Imie1 = ? AND Nazwisko = ?, CONCAT(Imie1, ' ', Nazwisko) FROM osoby
        WHERE rodzaj = 1 AND deleted = 0 AND GUID NOT IN (SELECT osobaGUID FROM _user_accounts)
          AND (idnuser = ? OR idnuser = '' AND kontrGUID = '' AND Imie1 = ? AND Nazwisko = ?)
        ORDER BY idnuser = '', idn""", name, surname, login, name, surname)
    if registered and registered[0][1] == "0":
        raise Refusal(f"Identyfikator „{login}” ma w ewidencji inna osoba: {registered[0][2]}.")
    if registered:
        # Whatever was written on the person's card before, the login begins with nothing.
        person = registered[0][0]
        statements = (sql("UPDATE osoby SET idnuser = ?, user_type = 1, administrator = 0 WHERE GUID = ?", login, person)
                      + sql("DELETE FROM uprawnienia WHERE osobaguid = ?", person)
                      + sql("DELETE FROM grupy_osob WHERE osobaGUID = ? "
                            "AND grupaGUID IN (SELECT osobaguid FROM uprawnienia)", person)
                      + sql("DELETE FROM grupy_osob WHERE grupaGUID = ? AND osobaGUID <> ?", person, person))
    else:
        person = new_key()
        statements = sql("INSERT INTO osoby (GUID, idnuser, rodzaj, user_type, Imie1, Imiona, Nazwisko, plec) "
                         "VALUES (?, ?, 1, 1, ?, ?, ?, ?)", person, login, name, name, surname,
                         not name.lower().endswith("a"))  # as the person's card guesses it
    statements += "".join(join(group, person) for group in ("ALL", person, *(group.key for group in chosen)))
    statements += sql("INSERT INTO _user_accounts (login, osobaGUID) VALUES (?, ?)", login, person)
    password, setting = one_time_password(person)
    company.change(statements + setting,
                   f"Założono login {login} ({name} {surname}{', osoba z ewidencji' if registered else ''}), "
                   f"grupy: {', '.join(group.name for group in chosen) or 'żadne'}.", PERSONS, "osoby", person, CREATED)
    tell_password(password)


@command("haslo LOGIN")
def give_password(company, login):
    """Losuje i podaje hasło jednorazowe. Dotychczasowe przestaje działać, kto z nim pracuje, musi zalogować się na nowo,
    a blokada po nieudanych próbach mija. Hasła nie wpisuje się w poleceniu."""
    person = find("loginu", login, logins(company))
    password, setting = one_time_password(person.key)
    change_and_end_sessions(company, person, setting, f"Login {person.name} dostał hasło jednorazowe.")
    tell_password(password)
    if company.rows("SELECT 1 FROM _user_accounts a JOIN osoby o ON o.GUID = a.osobaGUID "
                    "WHERE o.GUID = ? AND (a.nieaktywne OR o.nieaktywny)", person.key):
        print(f"Login {person.name} nadal jest zablokowany; otwiera go polecenie „odblokuj”.")


@command("email LOGIN ADRES")
def set_mail(company, login, address):
    """Adres, na który „Zapomniałem hasła” wysyła hasło jednorazowe. Pusty ("") to wyłącza."""
    person = find("loginu", login, logins(company))
    if address and not is_mail(address):
        raise Refusal(f"„{address}” nie jest adresem e-mail.")
    company.change(sql("UPDATE _user_accounts SET mail = ? WHERE osobaGUID = ?", address, person.key),
                   f"Login {person.name}, e-mail: {address or 'brak'}.", PERSONS, "osoby", person.key)


@command("zablokuj LOGIN")
def block(company, login):
    """Zamyka login i kończy jego sesje. Osoba i jej zapisy zostają."""
    person = find("loginu", login, logins(company))
    keep_an_administrator(company, person)
    change_and_end_sessions(company, person, sql("UPDATE _user_accounts SET nieaktywne = 1 WHERE osobaGUID = ?", person.key),
                            f"Zablokowano login {person.name}.")


@command("odblokuj LOGIN")
def unblock(company, login):
    """Otwiera login zamknięty poleceniem „zablokuj” albo po nieudanych próbach logowania.
    Przywraca też osobę, którą w programie usunięto albo oznaczono jako nieaktywną."""
    person = find("loginu", login, holders(company, "SELECT osobaGUID, login FROM _user_accounts"))
    company.change(sql("UPDATE _user_accounts SET nieaktywne = 0, proby = 0, blokada_do = NULL WHERE osobaGUID = ?",
                       person.key)
                   + sql("UPDATE osoby SET nieaktywny = 0, deleted = 0 WHERE GUID = ?", person.key),
                   f"Odblokowano login {person.name}.", PERSONS, "osoby", person.key)


@command("administrator LOGIN tak|nie")
def make_administrator(company, login, answer):
    """Administrator programu może w nim wszystko, bez względu na prawa."""
    person, wanted = find("loginu", login, logins(company)), yes_or_no(answer)
    if not wanted:
        keep_an_administrator(company, person)
    company.change(sql("UPDATE osoby SET administrator = ? WHERE GUID = ?", wanted, person.key),
                   f"Login {person.name}, administrator: {said(wanted)}.", PERSONS, "osoby", person.key)


# ---- Groups

@command("grupy [GRUPA]")
def list_groups(company, group=None):
    """Wszystkie grupy dostępu albo członkowie jednej."""
    if group is None:
        show(("Grupa", "Nazwa", "Osób", "Praw"), company.rows("""
            SELECT g.idnuser, g.Nazwisko,
                   (SELECT COUNT(*) FROM grupy_osob m JOIN osoby o ON o.GUID = m.osobaGUID
                    WHERE m.grupaGUID = g.GUID AND o.rodzaj = 1 AND o.deleted = 0),
                   (SELECT COUNT(*) FROM uprawnienia WHERE osobaguid = g.GUID AND poziom > 0)
            FROM osoby g WHERE g.rodzaj = 0 AND g.user_type <> 0 AND g.deleted = 0 ORDER BY g.idnuser"""))
    else:
        show(("Osoba", "Login"), company.rows("""
            SELECT CONCAT(o.Nazwisko, ' ', o.Imie1) AS person, IFNULL(a.login, '')
            FROM grupy_osob m JOIN osoby o ON o.GUID = m.osobaGUID AND o.rodzaj = 1 AND o.deleted = 0
              LEFT JOIN _user_accounts a ON a.osobaGUID = o.GUID
            WHERE m.grupaGUID = ? ORDER BY person""", find("grupy", group, groups(company)).key))


@command("nowa-grupa GRUPA NAZWA")
def add_group(company, group, caption):
    """Zakłada grupę dostępu, na razie bez praw."""
    group, caption, key = new_name(company, group, True), line(caption, "Nazwa", 100), new_key()
    company.change(sql("INSERT INTO osoby (GUID, idnuser, rodzaj, user_type, Nazwisko) VALUES (?, ?, 0, 1, ?)",
                       key, group, caption) + join(key, key),
                   f"Założono grupę {group} ({caption}).", GROUPS, "osoby", key, CREATED)


def person_and_group(company, login, group):
    """Of those that one joins and leaves."""
    person, group = find("loginu", login, logins(company)), find("grupy", group, groups(company))
    if group.key == "ALL":
        raise Refusal(f"Do grupy {group.name} należy każdy.")
    return person, group


@command("dopisz LOGIN GRUPA")
def add_member(company, login, group):
    """Dopisuje osobę do grupy: dostaje jej prawa i widzi jej zapisy."""
    person, group = person_and_group(company, login, group)
    company.change(join(group.key, person.key), f"Dopisano {person.name} do grupy {group.name}.",
                   GROUPS, "osoby", person.key)


@command("wypisz LOGIN GRUPA")
def remove_member(company, login, group):
    """Wypisuje osobę z grupy."""
    person, group = person_and_group(company, login, group)
    membership = "FROM grupy_osob WHERE grupaGUID = ? AND osobaGUID = ?"
    if not company.rows("SELECT 1 " + membership, group.key, person.key):
        raise Refusal(f"{person.name} nie należy do grupy {group.name}.")
    company.change(sql("DELETE " + membership, group.key, person.key), f"Wypisano {person.name} z grupy {group.name}.",
                   GROUPS, "osoby", person.key)


# ---- Rights

def rights(company):
    """A right without names of levels is a number of its own, such as minutes or an amount."""
    rows = company.rows("SELECT miejsce, opis, IF(rodzaj <> 1, REPLACE(IFNULL(ValueList, ''), '\\r', ''), '') "
                        "FROM uprawnienia_dict ORDER BY miejsce")
    return {name: Right(name, caption, levels.splitlines()) for name, caption, levels in rows}


def level_text(right, level):
    """One above all that the right has is like its highest."""
    known = min(int(level), len(right.levels) - 1)
    return f"{known} {right.levels[known]}" if right.levels else str(level)


def find_holder(company, name):
    """Where a login and a group differ only in case, the one that is spelled so."""
    return find("loginu ani grupy", name, groups(company) | logins(company))


@command("spis-praw [FRAGMENT]")
def list_all_rights(company, fragment=""):
    """Prawa, które zna program."""
    show(("Prawo", "Wartość", "Opis"), containing(fragment, [
        (right.name, {0: "liczba", 2: "nie/tak"}.get(len(right.levels), "poziom"), right.caption)
        for right in rights(company).values()]))


@command("prawa LOGIN|GRUPA [FRAGMENT]")
def list_rights(company, name, fragment=""):
    """Co może osoba albo grupa i skąd to ma. Własne prawo osoby liczy się przed grupami, z grup najwyższe."""
    holder, known = find_holder(company, name), rights(company)
    given = company.rows("""
        SELECT d.miejsce, u.poziom, IF(o.GUID = ?, 'własne', o.idnuser)
        FROM grupy_osob m JOIN osoby o ON o.GUID = m.grupaGUID JOIN uprawnienia u ON u.osobaguid = o.GUID
          JOIN uprawnienia_dict d ON d.miejsce = u.miejsce
        WHERE m.osobaGUID = ? ORDER BY d.miejsce, m.osobaGUID = m.grupaGUID, u.poziom""", holder.key, holder.key)
    counting = {right: (right, level_text(known[right], level), source, known[right].caption)
                for right, level, source in given}
    show(("Prawo", "Poziom", "Skąd", "Opis"), containing(fragment, counting.values()))
    if company.rows("SELECT 1 FROM osoby WHERE GUID = ? AND administrator = 1", holder.key):
        print(f"{holder.name} jest administratorem programu i może wszystko.")


@command("prawo LOGIN|GRUPA PRAWO POZIOM|cofnij")
def set_right(company, name, right, level):
    """Nadaje prawo. Poziomy: 0 nic, 1 oglądanie, 2 wprowadzanie, 3 edycja własnych, 4 edycja, 5 usuwanie.
    Prawa, które tylko na coś pozwalają, mają dwa: 0 nie, 1 tak. „Tak” dla polecenia nie zastępuje prawa edycji tego,
    co ono zmienia: np. „Macierz rabatów” działa u tych, którzy mają edycję w „matrab|poziom”.
    Gotowe grupy usuwają tylko to, z czego nic jeszcze nie wynikło: TECHNOLOGIA receptury i plany produkcji,
    PRODUKCJA plany, przekazy i spedycje, BIURO spedycje i zapisy rachunków bankowych. Resztę usuwają administratorzy.
    Prawo „*” to poziom wszystkich niewymienionych, który na zmiany pozwala od 4.
    „cofnij” usuwa wpis: osobie zostają prawa jej grup."""
    holder, right = find_holder(company, name), find("prawa", right, rights(company))
    row = "FROM uprawnienia WHERE osobaguid = ? AND miejsce = ?"
    old = company.rows("SELECT poziom " + row, holder.key, right.name)
    if simple(level) == "cofnij":
        if right.name == OTHERS and holder.key == "ALL":
            raise Refusal("Bez tego wpisu każdy mógłby wszystko, czego mu nie zabroniono. Podaj poziom.")
        statement, new = sql("DELETE " + row, holder.key, right.name), "brak wpisu"
    else:
        number = whole_number(level)
        if number < 0 or right.levels and number >= len(right.levels):
            allowed = ", ".join(level_text(right, level) for level in range(len(right.levels))) or "liczby od 0"
            raise Refusal(f"Prawo {right.name} przyjmuje: {allowed}.")
        statement, new = sql("REPLACE INTO uprawnienia (osobaguid, miejsce, poziom) VALUES (?, ?, ?)",
                             holder.key, right.name, number), level_text(right, number)
    company.change(statement, f"{holder.name}, prawo {right.name}: "
                              f"{level_text(right, old[0][0]) if old else 'brak wpisu'} → {new}.",
                   PERSONS, "osoby", holder.key)
    needed = company.rows("SELECT zapisy FROM uprawnienia_dict WHERE miejsce = ? AND zapisy <> ''", right.name)
    if needed and simple(level) not in ("cofnij", "0"):
        print(f"To prawo działa u tych, którzy mają edycję w: {needed[0][0]}.")
