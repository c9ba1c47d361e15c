"""Settings that the whole company shares, its own data, rates of VAT and kinds of documents."""

import re
from collections import namedtuple
from datetime import date
from decimal import Decimal

from .commands import (CREATED, SETTINGS, Refusal, command, containing, day, find, fraction, hour, is_mail, line, said,
                       show, simple, sql, whole_number, yes_or_no)

ROOT = "Ovra\\SYSTEM\\VEROLAN"
OWN_DATA = "DaneFirmy/"
Kind = namedtuple("Kind", "caption column read shown")
# By IReg.IdVal. Pictures are not typed.
KINDS = {
    "1": Kind("tekst", "ValueA", str, "ValueA"),
    "3": Kind("liczba całkowita", "ValueI", whole_number, "ValueI"),
    "5": Kind("tak/nie", "ValueB", yes_or_no, "IF(ValueB, 'tak', 'nie')"),
    "6": Kind("liczba", "ValueN", fraction, "REPLACE(ValueN, '.', ',')"),
    "9": Kind("data", "ValueD", day, "ValueD"),
    "10": Kind("godzina", "ValueT", hour, "ValueT"),
    "16": Kind("długi tekst", "ValueX", str, "ValueX"),
}
Setting = namedtuple("Setting", "key name kind value")


def settings(company):
    """By name: the path below the program's own and the key, and after them the year of a value that has one."""
    values = " ".join(f"WHEN {number} THEN {kind.shown}" for number, kind in KINDS.items())
    rows = company.rows(f"""
        SELECT GUID, CONCAT(CONCAT_WS('/', NULLIF(REPLACE(SUBSTRING(idpath, ?), '\\\\', '/'), ''), idkey),
                            IF(Rok, CONCAT('@', Rok), '')) AS name,
               IdVal, REPLACE(IFNULL(CASE IdVal {values} END, ''), '\\r', ' ')
        FROM IReg WHERE LOCATE(?, CONCAT(idpath, '\\\\')) = 1 ORDER BY name""", len(ROOT) + 2, ROOT + "\\")
    return {name: Setting(key, name, KINDS[kind], value) for key, name, kind, value in rows if kind in KINDS}


def store(setting, value):
    return sql(f"UPDATE IReg SET {setting.kind.column} = ? WHERE GUID = ?", value, setting.key)


@command("ustawienia [FRAGMENT]")
def list_settings(company, fragment=""):
    """Ustawienia wspólne dla całej firmy."""
    show(("Ustawienie", "Rodzaj", "Wartość"), containing(fragment, [
        (name, setting.kind.caption, setting.value) for name, setting in settings(company).items()
        if not name.startswith(OWN_DATA)]))


@command("ustaw USTAWIENIE WARTOŚĆ")
def set_setting(company, name, typed):
    """Zmienia ustawienie, a bez roku (NAZWA@2026) także wartość tego roku i następnych, jeśli była ta sama."""
    known = settings(company)
    setting = find("ustawienia", name, known)
    if setting.name.startswith(OWN_DATA):
        return own_data(company, setting.name.removeprefix(OWN_DATA), typed)
    # The program gives a year the common value when it first asks, so that what was settled by it stays.
    changed = [setting] + [known[of_year] for of_year in known
                           if of_year.startswith(setting.name + "@") and known[of_year].value == setting.value
                           and int(of_year.rpartition("@")[2]) >= date.today().year]
    company.change("".join(store(one, one.kind.read(typed)) for one in changed),
                   f"{', '.join(one.name for one in changed)}: „{setting.value}” → „{typed}”.", SETTINGS, "IReg", setting.key)
    if setting.name == "OPNGINFOPATH/DataZabrOperSprzedaz":
        tell_of_uninvoiced(company)


def tell_of_uninvoiced(company):
    """Their day of sale is closed now, so that they can get no invoice."""
    notes = company.rows("SELECT n.nrdokmag, n.datawplywu, n.kontrsymbol FROM v_wydane_bez_faktury w JOIN opng n ON n.GUID = w.GUID "
                         "WHERE n.datawplywu <= _Closed_Until(0) GROUP BY n.GUID ORDER BY n.datawplywu, n.idn")
    if notes:
        print("Te wydania nie mają faktury. Wystawić ją można dopiero po otwarciu okresu wcześniejszą datą:")
        show(("Dokument", "Data", "Kontrahent"), notes)


# ---- The company's own data

def check_digit(digits, weights):
    return sum(int(digit) * weight for digit, weight in zip(digits, weights)) % 11


def is_nip(digits):
    return re.fullmatch(r"[0-9]{10}", digits) and check_digit(digits, (6, 5, 7, 2, 3, 4, 5, 6, 7)) == int(digits[-1])


def is_regon(digits):
    weights = {9: (8, 9, 2, 3, 4, 5, 6, 7), 14: (2, 4, 8, 5, 0, 9, 7, 3, 6, 1, 2, 4, 8)}.get(len(digits))
    return weights and re.fullmatch(r"[0-9]+", digits) and check_digit(digits, weights) % 10 == int(digits[-1])


def is_account(number):
    iban = number.upper() if number[:2].isalpha() else "PL" + number
    return (re.fullmatch(r"PL[0-9]{26}|(?!PL)[A-Z]{2}[0-9]{2}[A-Z0-9]{11,30}", iban)
            and int("".join(str(int(sign, 36)) for sign in iban[4:] + iban[:4])) % 97 == 1)


def bare(check):
    return lambda typed: check(re.sub(r"[\s-]", "", typed))


# What a field must be unless it is empty.
RULES = {
    "NIP": (bare(is_nip), "poprawnym numerem NIP"),
    "REGON": (bare(is_regon), "poprawnym numerem REGON"),
    "KRS": (re.compile(r"[0-9]{10}").fullmatch, "numerem KRS (10 cyfr)"),
    "Numer_konta": (bare(is_account), "poprawnym numerem rachunku"),
    "Kod_poczt": (re.compile(r"[0-9]{2}-[0-9]{3}").fullmatch, "kodem pocztowym (00-000)"),
    "OurMail": (is_mail, "adresem e-mail"),
}
TOWNS = "SELECT NazwaMiasta, idn FROM Miasta"
TAX_OFFICES = "SELECT nazwa, GUID FROM US"
# Fields that hold the key of a dictionary's row; people give and see its name.
DICTIONARIES = {
    "Kraj": "SELECT NAZWA, idn_kraju FROM Kraje",
    "Miasto": TOWNS,
    "Poczta": TOWNS,
    "Wojewodztwo": "SELECT nazwa, idn FROM wojewodztwa",
    "Powiat": "SELECT powiat, idn FROM powiaty",
    "Gmina": "SELECT Gmina, idn FROM gminy",
    "Bank": "SELECT CONCAT_WS(' ', nazwa, NULLIF(oddzial, '')), GUID FROM bankidef",
    "Urzad_skarbowy": TAX_OFFICES,
    "Urzad_skarbowy_zlec_obc": TAX_OFFICES,
}


def own_value(company, field, setting):
    if field not in DICTIONARIES:
        return setting.value
    return {key: name for name, key in company.rows(DICTIONARIES[field])}.get(setting.value, "")


def store_own(company, field, setting, typed):
    if field in ("Pelna_nazwa", "Nazwa_skrocona"):
        return store(setting, line(typed, field, 255))
    if field in RULES and typed and not RULES[field][0](typed):
        raise Refusal(f"„{typed}” nie jest {RULES[field][1]}.")
    if field not in DICTIONARIES:
        return store(setting, setting.kind.read(typed))
    if not typed:
        return store(setting, 0 if setting.kind.read is whole_number else "")
    names = dict(company.rows(DICTIONARIES[field]))
    # A new company knows no towns yet, and its own must come from somewhere.
    if DICTIONARIES[field] == TOWNS and simple(typed) not in map(simple, names):
        return (sql("INSERT INTO Miasta (NazwaMiasta) VALUES (?)", line(typed, field, 100))
                + sql("UPDATE IReg SET ValueI = LAST_INSERT_ID() WHERE GUID = ?", setting.key))
    return store(setting, find(f"w słowniku ({field}) nazwy", typed, names))


@command("firma [POLE WARTOŚĆ]")
def own_data(company, field=None, typed=None):
    """Dane własnej firmy na wydrukach: pokazuje wszystkie albo zmienia jedno pole.
    Kraj, województwo, bank i urząd podaje się nazwą ze słownika; nieznane miasto jest do niego dopisywane."""
    fields = {name.removeprefix(OWN_DATA): setting for name, setting in settings(company).items()
              if name.startswith(OWN_DATA)}
    if field is not None:
        setting = find("pola", field, fields)
        field = setting.name.removeprefix(OWN_DATA)
        fields = {field: setting}
    if typed is None:
        return show(("Pole", "Wartość"), [(name, own_value(company, name, fields[name])) for name in fields])
    company.change(store_own(company, field, setting, typed),
                   f"Dane firmy, {field}: „{own_value(company, field, setting)}” → „{typed}”.",
                   SETTINGS, "IReg", setting.key)


# ---- VAT

Rate = namedtuple("Rate", "key name caption percent offered letter")
OF_RATE = " WHERE country_code = 'PL' AND ID = ?"
ANOTHER_DEFAULT = "Wskaż stawkę, która ma być domyślna zamiast tej."


def rates(company):
    """In the order in which the program offers them: the first one that is offered is the default."""
    rows = company.rows("SELECT ID, shortname, name, `Value` * 100, visible AND NOT not_used, IDFiskalny FROM erp_vat "
                        "WHERE country_code = 'PL' ORDER BY IdOrder")
    return [Rate(int(key), name, caption, Decimal(percent), offered == "1", letter)
            for key, name, caption, percent, offered, letter in rows]


def default_rate(known):
    return next((rate for rate in known if rate.offered), None)


def order(rates_in_order):
    return "".join(sql("UPDATE erp_vat SET IdOrder = ?" + OF_RATE, f"{place:02}", rate.key)
                   for place, rate in enumerate(rates_in_order, 1))


def offer(known, rate, typed):
    wanted = yes_or_no(typed)
    if not wanted and not any(other.offered for other in known if other != rate):
        raise Refusal("Co najmniej jedna stawka musi być w użyciu.")
    if not wanted and rate == default_rate(known):
        raise Refusal(ANOTHER_DEFAULT)
    return sql("UPDATE erp_vat SET visible = ?, not_used = 0" + OF_RATE, wanted, rate.key)


def make_default(known, rate, typed):
    if not yes_or_no(typed):
        raise Refusal(ANOTHER_DEFAULT)
    return offer(known, rate, typed) + order([rate, *(other for other in known if other != rate)])


def set_letter(known, rate, typed):
    if not re.fullmatch(r"[A-G]?", typed):
        raise Refusal("Stawka ma w drukarce fiskalnej literę od A do G albo żadnej (\"\").")
    for other in known:
        if typed and other != rate and other.letter == typed:
            raise Refusal(f"Literę {typed} ma stawka {other.name}.")
    return sql("UPDATE erp_vat SET IDFiskalny = ?" + OF_RATE, typed, rate.key)


@command("vat")
def list_rates(company):
    """Stawki VAT."""
    known = rates(company)
    default = default_rate(known)
    show(("Stawka", "Nazwa", "W użyciu", "Domyślna", "Litera"),
         [(rate.name, rate.caption, said(rate.offered), "tak" * (rate == default), rate.letter) for rate in known])


@command("stawka STAWKA uzywana|domyslna|litera WARTOŚĆ")
def set_rate(company, name, feature, typed):
    """Zmienia stawkę VAT, np. „stawka 8 domyslna tak”. Procentu się nie zmienia, bo stoi na dokumentach."""
    known = rates(company)
    rate = find("stawki", name.rstrip(" %").replace(".", ","), {rate.name.rstrip(" %"): rate for rate in known})
    default = default_rate(known)
    change, old = find("cechy", feature, {
        "uzywana": (offer, said(rate.offered)), "litera": (set_letter, rate.letter),
        "domyslna": (make_default, "tak" if rate == default else f"nie, jest nią {default.name}" if default else "nie")})
    company.change(change(known, rate, typed), f"Stawka VAT {rate.name}, {feature}: „{old}” → „{typed}”.",
                   SETTINGS, "erp_vat", rate.key)


@command("nowa-stawka PROCENT")
def add_rate(company, typed):
    """Dodaje stawkę VAT."""
    percent, known = Decimal(fraction(typed.rstrip(" %"))), rates(company)
    if not 0 < percent < 100 or percent != round(percent, 2):
        raise Refusal("Stawka to liczba między 0 a 100, najwyżej z dwiema cyframi po przecinku.")
    text = f"{percent.normalize():f}".replace(".", ",")
    if any(rate.percent == percent for rate in known):
        raise Refusal(f"Stawka {text} % już jest. Włącza ją polecenie „stawka {text} uzywana tak”.")
    # Numbers below 100 are left to rates that come with the program.
    rate = Rate(max(99, *(rate.key for rate in known)) + 1, f"{text} %", f"Stawka {text}%", percent, True, "")
    company.change(sql("INSERT INTO erp_vat (country_code, ID, `Value`, name, shortname, visible) "
                       "VALUES ('PL', ?, ?, ?, ?, 1)", rate.key, f"{percent / 100:f}", rate.caption, rate.name)
                   + order([*known, rate]), f"Dodano stawkę VAT {rate.name}.", SETTINGS, "erp_vat", rate.key, CREATED)


# ---- Kinds of documents

def document_kinds(company):
    return company.rows("SELECT rodzaj, nazwa, IF(valid, 'tak', 'nie'), opis FROM operdoc ORDER BY grupa, rodzaj")


def document_kind(company, name):
    kinds = document_kinds(company)
    kind = find("rodzaju dokumentu", name, {kind[0 if name.isdigit() else 1]: kind for kind in kinds})
    namesakes = [other[0] for other in kinds if other[1] == kind[1]]
    if not name.isdigit() and len(namesakes) > 1:
        raise Refusal(f"Symbol {kind[1]} ma kilka rodzajów. Podaj numer: {', '.join(namesakes)}.")
    return kind


@command("dokumenty [FRAGMENT]")
def list_document_kinds(company, fragment=""):
    """Rodzaje dokumentów."""
    show(("Numer", "Symbol", "W użyciu", "Nazwa"), containing(fragment, document_kinds(company)))


@command("dokument NUMER|SYMBOL tak|nie")
def use_document_kind(company, name, answer):
    """Włącza rodzaj dokumentu albo ukrywa go w całym programie."""
    number, symbol, old, caption = document_kind(company, name)
    wanted = yes_or_no(answer)
    company.change(sql("UPDATE operdoc SET valid = ? WHERE rodzaj = ?", wanted, int(number)),
                   f"Dokument {symbol} ({caption}), w użyciu: {old} → {said(wanted)}.", SETTINGS, "operdoc", number)


# ---- Their numbers

# The columns and the counters of document numbers, and of the internal ones.
Numbers = namedtuple("Numbers", "internal mask shared counters")
OWN = Numbers("FALSE", "mask", "wspolna", "numdok")
INTERNAL = Numbers("TRUE", "mask_wewn", "wspolna_wewn", "numwewn")
# Big enough to fill every tag: masks that differ in widths alone meet sooner or later.
PRINTED = "_Number_Text({}, 12345678, 1234, 2026, 12, 'A', 'O', 'V', 5678, 'F', 'U')"


def year_of_counter(numbers):
    """What a counter "s" is kept for."""
    return f"_Counter_Year(s.rodzaj, {numbers.internal}, YEAR(CURRENT_DATE))"


def numbering(company, numbers, first, which="k.valid"):
    return company.rows(f"""
        SELECT k.rodzaj, k.nazwa, {first}k.{numbers.mask}, s.nazwa, IF(s.{numbers.shared}, 'nie', 'tak'),
               IFNULL((SELECT GROUP_CONCAT(IF(s.{numbers.shared}, '', CONCAT(n.Magazyn, ':')), n.Nr ORDER BY n.Magazyn SEPARATOR ' ')
                       FROM {numbers.counters} n
                       WHERE n.Rodzaj = s.rodzaj AND n.Rok = {year_of_counter(numbers)} AND (n.Magazyn = 1 OR NOT s.{numbers.shared})), '')
        FROM operdoc k JOIN operdoc s ON s.rodzaj = k.rodzaj_op_numeracji WHERE {which} ORDER BY k.grupa, k.rodzaj""")


@command("numeracja [FRAGMENT]")
def list_numbering(company, fragment=""):
    """Maski i liczniki numerów dokumentów. Ostatni numer jest numerem tego roku."""
    show(("Numer", "Symbol", "Maska", "Licznik", "Osobno w magazynach", "Ostatni"),
         containing(fragment, numbering(company, OWN, "")))


@command("numer NUMER|SYMBOL maska|licznik|magazyny|ostatni WARTOŚĆ")
def set_numbering(company, name, feature, typed):
    """Zmienia numerację rodzaju dokumentu: maskę, np. FV/%NNNNN/%YYYY; rodzaj, z którym ma wspólny licznik; czy grupy
    magazynów mają osobne liczniki (tak albo nie); ostatni numer tego roku, od którego liczy się dalej, przy osobnych
    licznikach z grupą, np. 2:150."""
    number, symbol, _, _ = document_kind(company, name)
    (_, _, mask, counter, apart, last), = numbering(company, OWN, "", f"k.rodzaj = {number}")
    change, old = find("cechy", feature, {"maska": (change_mask, mask), "licznik": (share_counter, counter),
                                          "magazyny": (part_counter(OWN), apart), "ostatni": (go_on_from(OWN), last)})
    company.change(change(company, int(number), typed), f"Numeracja {symbol}, {feature}: „{old}” → „{typed}”.", SETTINGS,
                   "operdoc", number)


@command("numeracja-wewnetrzna [FRAGMENT]")
def list_internal_numbering(company, fragment=""):
    """Maski i liczniki numerów wewnętrznych, i które dokumenty dostają je same przy zapisie."""
    show(("Numer", "Symbol", "Sam", "Maska", "Licznik", "Osobno w magazynach", "Ostatni"),
         containing(fragment, numbering(company, INTERNAL, "IF(k.NumWewn_automat, 'tak', 'nie'), ")))


@command("numer-wewnetrzny NUMER|SYMBOL sam|maska|magazyny|ostatni WARTOŚĆ")
def set_internal_numbering(company, name, feature, typed):
    """Zmienia numery wewnętrzne rodzaju dokumentu: czy dokument dostaje taki sam przy zapisie (tak albo nie); maskę, np.
    %NNNNNN/%YYYY; czy grupy magazynów mają osobne liczniki; ostatni numer tego roku. Licznik jest wspólny z tymi, z
    którymi wspólny jest licznik numerów dokumentów."""
    number, symbol, _, _ = document_kind(company, name)
    (_, _, by_itself, mask, _, apart, last), = numbering(company, INTERNAL, "IF(k.NumWewn_automat, 'tak', 'nie'), ",
                                                         f"k.rodzaj = {number}")
    change, old = find("cechy", feature, {"sam": (number_by_itself, by_itself), "maska": (change_internal_mask, mask),
                                          "magazyny": (part_counter(INTERNAL), apart),
                                          "ostatni": (go_on_from(INTERNAL), last)})
    company.change(change(company, int(number), typed),
                   f"Numeracja wewnętrzna {symbol}, {feature}: „{old}” → „{typed}”.", SETTINGS, "operdoc", number)


def number_by_itself(_, kind, typed):
    return sql("UPDATE operdoc SET NumWewn_automat = ? WHERE rodzaj = ?", yes_or_no(typed), kind)


def change_internal_mask(_, kind, typed):
    return sql("UPDATE operdoc SET mask_wewn = ? WHERE rodzaj = ?", numbered_mask(typed), kind)


def numbered_mask(typed):
    mask = line(typed, "Maska", 64)
    if "%N" not in mask:
        raise Refusal("Maska musi mieć miejsce na kolejny numer, np. %NNNNN.")
    return mask


def refuse_twins(company, kind, mask, series):
    """Two kinds whose numbers stand in one column differ in what their masks print, or have one counter."""
    twins = company.rows(f"""SELECT nazwa FROM operdoc WHERE rodzaj <> ? AND rodzaj_op_numeracji <> ?
                             AND _Number_Column(rodzaj) = NULLIF(_Number_Column(?), '')
                             AND {PRINTED.format('mask')} = {PRINTED.format('?')}""", kind, series, kind, mask)
    if twins:
        raise Refusal(f"Taką maskę ma już {twins[0][0]}: dwa dokumenty dostałyby ten sam numer.")


def change_mask(company, kind, typed):
    mask = numbered_mask(typed)
    (series,), = company.rows("SELECT rodzaj_op_numeracji FROM operdoc WHERE rodzaj = ?", kind)
    refuse_twins(company, kind, mask, int(series))
    return sql("UPDATE operdoc SET mask = ? WHERE rodzaj = ?", mask, kind)


def share_counter(company, kind, typed):
    # The other one may itself count with a third; with its own name a kind gets its own counter.
    (mask, series), = company.rows("SELECT k.mask, IF(o.rodzaj = k.rodzaj, o.rodzaj, o.rodzaj_op_numeracji) "
                                   "FROM operdoc k JOIN operdoc o ON o.rodzaj = ? WHERE k.rodzaj = ?",
                                   int(document_kind(company, typed)[0]), kind)
    refuse_twins(company, kind, mask, int(series))
    return sql("UPDATE operdoc SET rodzaj_op_numeracji = ? WHERE rodzaj = ?", int(series), kind)


def part_counter(numbers):
    return lambda _, kind, typed: sql(
        f"UPDATE operdoc s JOIN operdoc k ON k.rodzaj_op_numeracji = s.rodzaj SET s.{numbers.shared} = ? WHERE k.rodzaj = ?",
        not yes_or_no(typed), kind)


def go_on_from(numbers):
    def change(company, kind, typed):
        (series, shared), = company.rows(f"SELECT s.rodzaj, s.{numbers.shared} FROM operdoc k JOIN operdoc s "
                                         "ON s.rodzaj = k.rodzaj_op_numeracji WHERE k.rodzaj = ?", kind)
        group, _, last = typed.rpartition(":")
        if bool(group) == (shared == "1"):
            raise Refusal("Ten licznik jest wspólny dla magazynów: podaj sam numer." if group
                          else "Magazyny mają osobne liczniki: podaj grupę i numer, np. 2:150.")
        if whole_number(last) < 0:
            raise Refusal("Numer nie może być ujemny.")
        return sql(f"INSERT INTO {numbers.counters} (Rodzaj, Magazyn, Rok, Nr) SELECT s.rodzaj, ?, {year_of_counter(numbers)}, ? "
                   "FROM operdoc s WHERE s.rodzaj = ? ON DUPLICATE KEY UPDATE Nr = VALUES(Nr)",
                   whole_number(group or "1"), whole_number(last), int(series))
    return change
