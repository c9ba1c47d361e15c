#include "E_KartyPracyRozliczDlg.h"

#include <QKeyEvent>

#include "C_KartyPracy.h"
#include "FR_KartaPracy.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TActionCore.h"
#include "framework/forms/TMessageDialog.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "platform/forms/Later.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormDialog.h"
#include "production/technology/C_DefTOPOper.h"
#include "production/transfers/C_PrzekazyMW.h"

namespace {

/// Everything is done by keyboard and scanner: a number and Enter, F4, the hours, F9, the next number.
class TEKartyPracyRozliczDlg : public TFormDialog
{
public:
    TEKartyPracyRozliczDlg(TSettlementMode mode, int idn, bool goesOn);

protected:
    void AfterLastField() override { findChild<QPushButton *>(FPage == pgPool ? "pool" : "book")->setFocus(); }
    bool CanAccept() override;
    void keyPressEvent(QKeyEvent *event) override;
    void showEvent(QShowEvent *event) override;

private:
    enum TPage { pgNumber, pgHours, pgPool };

    TFormElement NumberPage();
    TFormElement HoursPage();
    TFormElement PoolPage();
    void AddKeys();
    void GoToPage(TPage page);
    TDecimal Typed() const { return FPage == pgPool ? FPoolChange : FHours; }
    void GoBack() { CanAccept() ? BackToNumber() : void(); }
    void BackToNumber();
    bool IsSought();
    bool OpensList() const;

    void Search();
    bool Load(int idn);
    QString Refusal() const;
    bool CanSettle() const { return FPage == pgNumber && FFacts->HasCard() && !FFacts->IsFinished(); }
    bool CanCorrect() const { return FPage == pgNumber && FFacts->HasCard(); }
    TDecimal Left() const { return (*FFacts)["Edit_pozostalo"].AsDecimal(); }

    void BeginHours(bool correction);
    void HoursTyped();
    void PercentTyped();
    void DayTyped();
    bool IsAfterClosing() const;
    std::optional<QString> CentreToBook() const;
    void BookHours();
    void BookAll();
    void ReckonAnew();
    bool TakeOver();
    void TellUnsaved();
    void TypedBehindRefusal(const TDecimal &typed);
    void BookPoolChange();
    void ConfirmTransfer();

    const TSettlementMode FMode;
    const bool FIsForOne;
    TFRKartaPracy *const FFacts = new TFRKartaPracy;
    TPage FPage = pgNumber;
    QString FNumber;
    bool FCorrection = false, FIsTried = false; // it was to be booked, and something was refused
    bool FIsNumber = false;                     // what was typed behind that is another card's number

    TDecimal FHours, FPercent, FPoolChange;
    QString FCentre;
    bool FIsDone = false, FIsByPercent = false;
    QDate FDay;
};

TEKartyPracyRozliczDlg::TEKartyPracyRozliczDlg(TSettlementMode mode, int idn, bool goesOn)
    : TFormDialog(mode == rmWorkCard ? "Rozliczanie kart pracy" : "Zatwierdzenie przekazu międzywydziałowego"),
      FMode(mode), FIsForOne(idn > 0 && !goesOn), FNumber(idn > 0 ? QString::number(idn) : "")
{
    // Room for the card and its hours from the beginning: the window stays as it is from card to card.
    setMinimumSize(fontMetrics().averageCharWidth() * 104, fontMetrics().height() * 27);
    SetForm(Form{NumberPage(), Control(FFacts).Visible([this] { return FFacts->HasCard(); }), HoursPage(), PoolPage()});
    View()->EnterMovesOn = false; // it searches the number first
    AddButton("Zamknij", mrCancel)->setDefault(false);
    AddKeys();
    if (idn > 0)
        Load(idn);
}

TFormElement TEKartyPracyRozliczDlg::NumberPage()
{
    const bool ofCards = FMode == rmWorkCard;
    const auto isHere = [this] { return FPage == pgNumber; };
    const auto isSearched = [this] { return FPage == pgNumber && !FIsForOne; };
    const auto canSettle = [this] { return CanSettle(); };
    const TFormElement search =
        Row{Input(FNumber, ofCards ? "Identyfikator karty pracy:" : "Identyfikator przekazu międzywydziałowego:")
                .Named("number")
                .Width(14)
                .Enabled(isSearched),
            Button("&Szukaj", [this] { Search(); }).Enabled(isSearched)};
    if (!ofCards)
        return Column{search, Row{Button("Zatwierdzenie przekazu międzywydziałowego", [this] { ConfirmTransfer(); })
                                      .Named("settle")
                                      .Enabled(canSettle)}};
    return Column{
        search,
        Row{Button("F4 - &Rozlicz karte pracy", [this] { BeginHours(false); }).Named("settle").Enabled(canSettle),
            Button("Korekta F11", [this] { BeginHours(true); }).Enabled([this] { return CanCorrect(); }),
            Button("Zmień pulę godzin", [this] { IsSought() && CanSettle() ? GoToPage(pgPool) : void(); })
                .Enabled(canSettle)}
            .Visible(isHere)};
}

TFormElement TEKartyPracyRozliczDlg::HoursPage()
{
    TFormElement centre = Input(FCentre, "Miejsce:").Named("centre").As(ekLookup).Width(34).Required();
    centre.P.List = Lookups::WorkCentres;
    return Group{
        "Realizacja karty pracy",
        Column{Text("Korekta zmienia rozliczony czas o tyle, ile wpiszesz: -0,5 odejmuje pół godziny.")}.Visible(
            [this] { return FCorrection; }),
        Row{Input(FHours, "Czas pracy:").Named("hours").Width(10).Format("TH#n").OnChange([this] { HoursTyped(); }),
            Input(FPercent, "%").Width(8).OnChange([this] { PercentTyped(); }), Input(FIsDone, "W pełni zrealizowane")},
        Row{centre},
        Row{Input(FDay, "Data rozliczenia:").Named(WorkDayField).Required().OnChange([this] { DayTyped(); })},
        Row{Button("Realizuj F9", [this] { BookHours(); }).Named("book"),
            Button("&Realizuj 100%", [this] { BookAll(); }), Button("&Wróć do wprowadznia", [this] { GoBack(); })}}
        .Visible([this] { return FPage == pgHours; });
}

TFormElement TEKartyPracyRozliczDlg::PoolPage()
{
    return Group{
        "Zmień pulę godzin",
        Row{Input(FPoolChange, "Zmiana godz techn. +/-:").Named("change").Width(10).Format("TH#n").OnChange([this] {
            TypedBehindRefusal(FPoolChange);
        })},
        Row{Button("Realizuj odstępstwo F10", [this] { BookPoolChange(); }).Named("pool"),
            Button("&Wróć do wprowadznia", [this] { GoBack(); })}}
        .Visible([this] { return FPage == pgPool; });
}

void TEKartyPracyRozliczDlg::AddKeys()
{
    const auto add = [this](const char *caption, const char *key, const std::function<void()> &execute,
                            const std::function<bool()> &enabled) {
        new TActionCore(this, {.Caption = caption, .Key = key, .Execute = execute, .Enabled = enabled});
    };
    if (FMode != rmWorkCard)
        return;
    add(
        "Rozlicz kartę pracy", "F4", [this] { FPage == pgNumber ? BeginHours(false) : TellUnsaved(); },
        [this] { return !OpensList(); });
    add(
        "Korekta", "F11", [this] { FPage == pgNumber ? BeginHours(true) : TellUnsaved(); }, [] { return true; });
    add(
        "Realizuj", "F9", [this] { FPage == pgHours ? BookHours() : TellUnsaved(); },
        [this] { return FPage != pgNumber; });
    add(
        "Realizuj odstępstwo", "F10", [this] { BookPoolChange(); }, [this] { return FPage == pgPool; });
}

/// The next card can be scanned wherever the keyboard is. A scanner ends with Enter.
void TEKartyPracyRozliczDlg::keyPressEvent(QKeyEvent *event)
{
    const QString text = event->text();
    if (IsPlainEnter(*event)) {
        if (FPage == pgNumber && !FIsForOne)
            TApplication::Safely([this] { Search(); });
    } else if (FPage == pgNumber && !FIsForOne && text.size() == 1 && text[0].isDigit()) {
        View()->GoTo(QString("number"));
        QCoreApplication::sendEvent(View()->ControlOf("number"), event); // a number that is typed counts
    } else if (FPage != pgNumber && text.size() == 1 && text[0].isDigit()) {
        // On a button nobody types hours. Those that stand there are this card's, unless some were refused.
        TApplication::Safely([this] { FIsTried || Typed().IsZero() ? TellUnsaved() : GoBack(); });
    } else {
        TFormDialog::keyPressEvent(event);
    }
}

void TEKartyPracyRozliczDlg::showEvent(QShowEvent *event)
{
    TFormDialog::showEvent(event);
    if (FFacts->HasCard() && !event->spontaneous())
        Later(this, [this] { GoToPage(pgNumber); });
}

void TEKartyPracyRozliczDlg::GoToPage(TPage page)
{
    FPage = page;
    FIsTried = false;
    View()->EnterMovesOn = page != pgNumber;
    View()->Refresh();
    if (page != pgNumber) {
        View()->FocusFirst();
        return;
    }
    if (CanSettle())
        findChild<QPushButton *>("settle")->setFocus();
    else if (!FIsForOne)
        View()->FocusFirst();
}

/// The window is closed, or another card comes. Hours that stand there and aren't booked are work, too.
bool TEKartyPracyRozliczDlg::CanAccept()
{
    if (FPage == pgNumber || Typed().IsZero())
        return true;
    const TModalResult answer = AskToKeep();
    if (answer == mrYes)
        FPage == pgPool ? BookPoolChange() : BookHours();
    return answer == mrNo || (answer == mrYes && FPage == pgNumber);
}

/// With the card as it is now, and ready for the next number.
void TEKartyPracyRozliczDlg::BackToNumber()
{
    FHours = FPoolChange = 0;
    if (FFacts->HasCard())
        Load((*FFacts)["idn"].AsInteger());
    GoToPage(pgNumber);
    if (!FIsForOne)
        View()->GoTo(QString("number"));
}

// The card

void TEKartyPracyRozliczDlg::Search()
{
    if (!View()->TakeOver() || FNumber.trimmed().isEmpty())
        return;
    bool isNumber;
    const int idn = FNumber.trimmed().toInt(&isNumber);
    if (isNumber && Load(idn))
        return GoToPage(pgNumber);
    DBScreenApp->ShowWarning(
        isNumber ? Refusal()
                 : QString("„%1” nie jest identyfikatorem: to liczba spod kodu kreskowego.").arg(FNumber.trimmed()));
    View()->GoTo(QString("number")); // the next one takes its place
}

/// The number that stands there is the card that is meant, also where nobody has pressed Enter behind it.
bool TEKartyPracyRozliczDlg::IsSought()
{
    if (FIsForOne)
        return true;
    if (!View()->TakeOver())
        return false;
    const int typed = FNumber.trimmed().toInt();
    if (!FFacts->HasCard() || (*FFacts)["idn"].AsInteger() != typed)
        Search();
    return FFacts->HasCard() && (*FFacts)["idn"].AsInteger() == typed;
}

/// True when it can be settled.
bool TEKartyPracyRozliczDlg::Load(int idn)
{
    FMode == rmWorkCard ? FFacts->ShowCard(idn, true) : FFacts->ShowTransfer(idn);
    View()->Refresh();
    return Refusal().isEmpty();
}

QString TEKartyPracyRozliczDlg::Refusal() const
{
    const bool ofCards = FMode == rmWorkCard;
    if (!FFacts->HasCard())
        return ofCards ? "Nie znaleziono karty pracy o podanym identyfikatorze."
                       : "Nie znaleziono przekazu o podanym identyfikatorze.";
    if (!FFacts->IsFinished())
        return {};
    return ofCards ? "Karta pracy jest już zrealizowana." : "Przekaz jest już zrealizowany.";
}

// Hours

void TEKartyPracyRozliczDlg::BeginHours(bool correction)
{
    if (!IsSought() || !(correction ? CanCorrect() : CanSettle()))
        return;
    FCorrection = correction;
    FHours = FPercent = 0;
    FIsDone = false;
    FCentre = (*FFacts)["Edit_AreaGUID"].AsString();
    FDay = WorkDay.Propose(QDate::currentDate());
    GoToPage(pgHours);
}

static bool IsWhole(const TDecimal &percent)
{
    return percent > 99;
}

void TEKartyPracyRozliczDlg::HoursTyped()
{
    TypedBehindRefusal(FHours);
    FIsByPercent = false;
    FPercent = WorkedPercent(FHours, Left());
    FIsDone = IsWhole(FPercent);
    View()->Refresh();
}

void TEKartyPracyRozliczDlg::PercentTyped()
{
    FIsByPercent = true;
    FHours = WorkedHours(FPercent, Left());
    FIsDone = IsWhole(FPercent);
    View()->Refresh();
}

void TEKartyPracyRozliczDlg::DayTyped()
{
    if (IsAfterClosing())
        ShowRemark("Data rozliczenia jest większa od daty zakończenia z karty pracy", mkWarning);
    WorkDayTyped(FDay, (*FFacts)["Data"].AsDate());
}

/// What counts is the day of the work, as on the server: the hours of the last days are often booked later.
bool TEKartyPracyRozliczDlg::IsAfterClosing() const
{
    const QDate last = (*FFacts)["Div_Date_LastDay"].AsDateTime().date();
    return !(*FFacts)["Div_status"].AsString().isEmpty() && last.isValid() && FDay > last;
}

/// After its closing day the department's work is nobody's, but that of deviations. None when the foreman thinks better
/// of it.
std::optional<QString> TEKartyPracyRozliczDlg::CentreToBook() const
{
    constexpr int ofDeviation = 7;
    if (FCentre == UnassignedCentre || (*FFacts)["Podrodzaj"].AsInteger() == ofDeviation || !IsAfterClosing())
        return FCentre;
    if (!DBScreenApp->AskYesNo("Termin ostatecznego zakończenia przekroczył datę zamknięcia zlecenia na tym wydziale!\n"
                               "Czy rozliczyć kartę na gnieździe \"Bez przydziału\"."))
        return std::nullopt;
    return UnassignedCentre;
}

bool TEKartyPracyRozliczDlg::TakeOver()
{
    const bool isTaken = View()->TakeOver();
    FIsTried = true;
    if (!FIsNumber)
        return isTaken;
    TellUnsaved();
    return false;
}

void TEKartyPracyRozliczDlg::BookHours()
{
    if (!TakeOver())
        return;
    ReckonAnew();
    if (!MayBookHours((*FFacts)["GUID"].AsString(), FHours))
        return;
    try {
        FDay = WorkDay.Meant(FDay); // by which the centre goes
        const std::optional<QString> centre = CentreToBook();
        if (!centre)
            return;
        BookOnWorkCard({.CardGUID = (*FFacts)["GUID"].AsString(),
                        .Hours = FHours,
                        .AreaGUID = *centre,
                        .Day = FDay,
                        .IsDone = FIsDone,
                        .Correction = FCorrection});
    } catch (const EError &refusal) {
        View()->LeadTo(refusal);
        throw;
    }
    BackToNumber();
}

/// F4 in the place and the day. Behind a refusal it means the next card there, too.
bool TEKartyPracyRozliczDlg::OpensList() const
{
    return FPage == pgHours && !FIsTried && focusWidget() &&
           (View()->ControlOf("centre")->isAncestorOf(focusWidget()) ||
            View()->ControlOf(WorkDayField)->isAncestorOf(focusWidget()));
}

/// Who hasn't seen the refusal goes on with the next card.
void TEKartyPracyRozliczDlg::TypedBehindRefusal(const TDecimal &typed)
{
    FIsNumber = FIsTried &&
                SqlWork->GetIntegerValue({"SELECT EXISTS (SELECT 1 FROM crm_commisions WHERE idn = ? AND Rodzaj = 14)",
                                          QVariant::fromValue(typed)}) != 0;
    if (FIsNumber)
        Later(this, [this] {
            if (FIsNumber)
                TellUnsaved();
        });
}

/// Whoever takes the next card while the hours of this one were refused has typed its number into them.
void TEKartyPracyRozliczDlg::TellUnsaved()
{
    FIsNumber = FIsTried = false; // typed once more, it is meant
    const bool ofPool = FPage == pgPool;
    View()->GiveUpTyping();
    FHours = FPercent = FPoolChange = 0;
    FIsDone = false;
    View()->Refresh();
    DBScreenApp->ShowWarning(
        QString(ofPool ? "Zmiana puli godzin karty %1 nie jest jeszcze zapisana.\nWpisz ją i naciśnij F10."
                       : "Czas pracy karty %1 nie jest jeszcze zapisany.\nWpisz go i naciśnij F9.")
            .arg((*FFacts)["idn"].AsInteger()));
    View()->GoTo(QString(ofPool ? "change" : "hours"));
}

void TEKartyPracyRozliczDlg::BookAll()
{
    FPercent = 100;
    PercentTyped();
    BookHours();
}

/// Somebody may have booked or corrected some of it meanwhile. Whether the work is done stays as the user has ticked
/// it.
void TEKartyPracyRozliczDlg::ReckonAnew()
{
    const bool isTicked = FIsDone != IsWhole(FPercent), isDone = FIsDone;
    Load((*FFacts)["idn"].AsInteger());
    FIsByPercent ? PercentTyped() : HoursTyped();
    if (isTicked)
        FIsDone = isDone;
}

void TEKartyPracyRozliczDlg::BookPoolChange()
{
    if (!TakeOver())
        return;
    BookOnWorkCard({.CardGUID = (*FFacts)["GUID"].AsString(),
                    .PoolChange = FPoolChange,
                    .AreaGUID = (*FFacts)["Edit_AreaGUID"].AsString(),
                    .Day = QDate::currentDate()});
    BackToNumber();
}

void TEKartyPracyRozliczDlg::ConfirmTransfer()
{
    if (!IsSought() || !CanSettle())
        return;
    ConfirmTransfers({(*FFacts)["GUID"].AsString()});
    BackToNumber();
}

} // namespace

void ShowKartyPracyRozlicz(TSettlementMode mode, int idn, bool goesOn)
{
    const char *const right = mode == rmWorkCard ? WorkCardsRight : TransfersRight;
    if (CheckOperation(roNew, User->GetLevel(right), right))
        TEKartyPracyRozliczDlg(mode, idn, goesOn).exec();
}
