#include "F_DBCKRz.h"

#include <QFontDatabase>
#include <QPlainTextEdit>

#include "D_KRz.h"
#include "E_KRzRozlicz.h"
#include "framework/data/SqlWork.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "integration/erp/D_Xpertis.h"
#include "platform/data/TDataSource.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TDataSetModel.h"
#include "shell/places/TDBPlaces.h"

static const QString CardsMenu = "Karty rozliczeń", LocksMenu = "Edycja blokady rozliczeń KRZ",
                     HoursMenu = "Wyślij godziny KRZ";

TFDBCKRz::TFDBCKRz(TShellKRz &list) : TFDBChild("FDBCKRz", siKRz, &list), FList(list)
{
    ShowStates();
    AddPositions();
    AddSettlementCommands();
    AddCardCommands();
    AddLockCommands();
    AddSendingCommands();
}

void TFDBCKRz::ShowStates()
{
    FGL()->OnGetCellParams = [this](TCellParams &cell) {
        const int status = FList["Status"]->AsInteger();
        cell.Bold = FList["PrintCount"]->AsInteger() == 0;
        cell.StrikeOut = status == 2 || status == 3;
        cell.Italic = status == 4;
        if (FList["Div_CurrDayIsNotValid"]->AsInteger() == 1)
            cell.Color = Qt::red;
        else if (status > 0)
            cell.Color = status == 1 ? Qt::blue : status == 4 ? QColor(0x80, 0x80, 0x80) : Qt::darkGreen;
    };
}

void TFDBCKRz::AddPositions()
{
    AddDetail(FList.Positions, "Pozycje kart rozliczeń  ");
    auto *const log = new QPlainTextEdit;
    log->setReadOnly(true);
    log->setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));
    AddDetail(log, "Rozliczenia pozycji");
    // The positions are closed after the window has gone.
    connect(FList.Positions.DS(), &TDataSource::DataChange, log, [&positions = FList.Positions, log] {
        const QString text = positions.HasRecords() ? positions["Log_info"]->AsString() : QString();
        if (text != log->toPlainText())
            log->setPlainText(text);
    });
}

void TFDBCKRz::AddSettlementCommands()
{
    AddAction({.Caption = "Rozlicz pozycje karty realizacji",
               .Key = "F4",
               .Needs = {ExecutionCardsRight, rlEditOwn},
               .Execute = [this] { Settle(ksSettle, klPositions); },
               .Icon = "dialog-ok-apply",
               .ForOne = true},
              CardsMenu)
        ->setIconText("F4 Rozlicz pozycje karty realizacji");
    AddAction({.Caption = "Korekta karty realizacji (+/-)",
               .Needs = {PoolRight},
               .Execute = [this] { Settle(ksPool, klCard); },
               .ForOne = true},
              CardsMenu);
    AddAction({.Caption = "Korekta pozycji karty realizacji (+/-)",
               .Needs = {PoolRight},
               .Execute = [this] { Settle(ksPool, klPositions); },
               .ForOne = true},
              CardsMenu);
}

void TFDBCKRz::AddCardCommands()
{
    AddAction({.Caption = "Edycja karty rozliczeń", .Key = "F7", .Execute = [this] { EditFound(); }}, CardsMenu);
    AddAction({.Caption = "Edycja pozycji karty rozliczeń", .Key = "F8", .Execute = [this] { EditFound(); }},
              CardsMenu);
    AddAction({.Caption = "Pokaż LOG systemowy dla tej pozycji",
               .Execute = [this] { EventLog->ShowLog(siKRz, FList.KeyValueAsString()); },
               .Icon = "view-history",
               .Visible = [] { return EventLog != nullptr; },
               .Enabled = [this] { return FList.HasRecords(); }});
}

void TFDBCKRz::AddLockCommands()
{
    TCommand cancel = ForChosen(
        {.Caption = "Anuluj KRZ", .Needs = {LockRight}, .Execute = [this] { CancelCards(); }, .Icon = "dialog-cancel"});
    cancel.Enabled = [this] { // one that is cancelled already stays so
        return FList.HasRecords() && (FList["Status"]->AsInteger() < 4 || !FList.MarkedRows().isEmpty());
    };
    AddAction(cancel);
    AddAction({.Caption = "Odblokuj edycje KRZ",
               .Needs = {LockRight},
               .Execute = [this] { Lock(false); },
               .Icon = "object-unlocked"},
              LocksMenu);
    AddAction({.Caption = "Zablokuj edycje KRZ",
               .Needs = {LockRight},
               .Execute = [this] { Lock(true); },
               .Icon = "object-locked"},
              LocksMenu);
}

void TFDBCKRz::AddSendingCommands()
{
    const Right settles{ExecutionCardsRight, rlEditOwn};
    AddAction({.Caption = "Dla wskazanego",
               .Needs = settles,
               .Execute = [this] { TDXpertis().SendHours(FList["PodZlecGUID"]->AsString()); },
               .Icon = "document-send",
               .Visible = TDXpertis::IsUsed,
               .Enabled = [this] { return FList.HasRecords(); },
               .ForOne = true},
              HoursMenu);
    AddAction({.Caption = "Dla wszystkich",
               .Needs = settles,
               .Execute = [] { TDXpertis().SendHours({}); },
               .Icon = "document-send",
               .Visible = TDXpertis::IsUsed},
              HoursMenu);
}

void TFDBCKRz::EditFound()
{
    const auto card = FindKRzDialog();
    if (card && !card->isEmpty())
        TPlaces::Place(siKRz)->ModifyItem(*card, omEdit);
}

void TFDBCKRz::Settle(int sign, int level)
{
    const QString card = FList.HasRecords() ? FList["NrWewn"]->AsString() : QString();
    ShowKRzRozlicz(card, TKRzSign(sign), TKRzLevel(level), true);
}

void TFDBCKRz::CancelCards()
{
    for (const QVariant &card :
         FGL()->AskAboutChosen("Czy napewno chcesz anulować tą operacje?\nU W A G A!\nOperacja jest nieodwracalna!"))
        ChangeKRz({"CALL pr_kr_Tool('CANCEL_krng', ?, '', 0, '', '', '', '')", card}, {card});
}

void TFDBCKRz::Lock(bool lock)
{
    if (ExecuteKRzStatusLockWizard(lock ? "LOCK" : "unLOCK"))
        FList.CloseReopenKeepPosition();
}

/// One after another, until one of them may not go.
void TFDBCKRz::DoDelete()
{
    const QVariantList cards = FGL()->AskAboutChosen("Czy napewno chcesz wykonać tą operacje ?");
    int positions = 0, operations = 0;
    for (const QVariant &card : cards) {
        TSaveScope save(*SqlWork->GetConnection());
        const QVariantList answer =
            SqlWork->GetRowValues({"CALL pr_kr_Tool('DELETE_krng', ?, '', 0, '', '', '', '')", card});
        save.Commit();
        TPlaces::Place(siKRz)->RefreshRows({card});
        if (answer.isEmpty())
            return DBScreenApp->ShowError("Wystąpił błąd podczas usuwania.\nTej karty już nie ma: ktoś ją usunął.");
        if (answer[0].toInt() == 0)
            return DBScreenApp->ShowWarning(
                QString("Operacja nie powiodła się!\nIstnieje %1 poz. rozliczających").arg(answer[1].toInt()));
        positions += answer[2].toInt();
        operations += answer[3].toInt();
    }
    if (!cards.isEmpty())
        DBScreenApp->ShowInfo(
            QString("Operacja powiodła się\nZostły usunięte %1 pozycje, %2 operacji.").arg(positions).arg(operations));
}

// Printouts

enum TKRzReport { krOwnKind = 1, krOfView, krState, krFixed };

/// The forms of the cards; a company that wants them in its menu names their scenarios there.
static const std::pair<const char *, const char *> FixedForms[] = {
    {"W1", "Karta rozliczeń W1"},         {"W2E", "Karta rozliczeń W2 elementy"},
    {"W2D", "Karta rozliczeń W2 detale"}, {"W3", "Karta rozliczeń W3"},
    {"W4", "Karta rozliczeń W4"},         {"W5E", "Karta rozliczeń W5 elementy"},
    {"W5D", "Karta rozliczeń W5 detale"}, {"W6E", "Karta rozliczeń W6 elementy"},
    {"W6D", "Karta rozliczeń W6 detale"},
};

void TFDBCKRz::LoadReportMenu()
{
    TPopupPresenterItems &reports = PresenterItems();
    reports.AddReport({.Caption = "Wydruk kart pracy", .Number = krOwnKind, .Default = true});
    reports.AddReport({.Caption = "Wydruk kart pracy z widoku", .Number = krOfView, .Kinds = pkPrint});
    reports.AddReport({.Caption = "Stan realizacji", .Number = krState});
    for (int form = 0; form < int(std::size(FixedForms)); ++form)
        reports.AddReport({.Caption = FixedForms[form].second, .Number = krFixed + form, .Visible = false});
}

void TFDBCKRz::PresentReport(int number, TPrintKind kind)
{
    if (number < krOwnKind || number >= krFixed + int(std::size(FixedForms)))
        return TFDBChild::PresentReport(number, kind);
    if (!FList.HasRecords())
        return;
    const TDataSet &list = *FList.GetDataSet();
    QList<int> rows = FList.ChosenRows();
    if (number == krOfView) {
        rows.resize(list.RecordCount());
        std::iota(rows.begin(), rows.end(), 0);
    }
    QList<std::pair<QString, QString>> cards; // with their forms
    for (const int row : std::as_const(rows))
        cards.emplaceBack(list.ValueAt(row, list["GUID"]).toString(),
                          number >= krFixed   ? FixedForms[number - krFixed].first
                          : number == krState ? "STAN_REALIZACJI"
                                              : list.ValueAt(row, list["TypKarty"]).toString());
    const bool asksNothing = number == krOfView || cards.size() > 1;
    for (const auto &[card, form] : std::as_const(cards))
        if (!PrintKRz(card, form, kind, asksNothing))
            return;
}
