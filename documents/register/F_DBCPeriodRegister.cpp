#include "F_DBCPeriodRegister.h"

#include "C_PeriodRegister.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "framework/reports/IApplicationMailSender.h"
#include "masterdata/kinds/IDocumentPrinter.h"
#include "platform/forms/Later.h"

TFDBCPeriodRegister::TFDBCPeriodRegister(const QString &name, int place, TPeriodRegisterShell &list,
                                         const QString &printout)
    : TFDBChild(name, place, &list), FRegister(list), FPrintout(printout)
{
    list.FollowColumnsOf(*FGL());
}

void TFDBCPeriodRegister::InitView()
{
    const bool opens = !FRegister.IsActive();
    TFDBChild::InitView();
    FRegister.ReadShownColumns();
    if (!opens)
        return;
    FRegister.Last();
    // The line that tells the filter takes its room a moment later.
    Later(this, [grid = FGL()->GL()] { grid->scrollTo(grid->currentIndex()); });
}

void TFDBCPeriodRegister::LoadReportMenu()
{
    if (CanPrintDocuments()) {
        PresenterItems().AddReport({.Caption = FPrintout, .Number = PrintoutOfCurrent, .Default = true});
        PresenterItems().AddReport({.Caption = "Inny wydruk dokumentu...", .Number = OtherPrintoutOfCurrent});
    }
    LoadSysMenuReports(FRegister.GetBrowserCode());
}

void TFDBCPeriodRegister::PresentReport(int number, TPrintKind kind)
{
    if (number != PrintoutOfCurrent && number != OtherPrintoutOfCurrent)
        return TFDBChild::PresentReport(number, kind);
    if (!FRegister.HasRecords())
        return;
    const QVariantList documents = FRegister.ChosenKeys();
    if (number == OtherPrintoutOfCurrent)
        DocumentPrinter->PrintAs(FRegister.KeyValueAsString(), kind);
    else if (documents.size() > 1)
        DocumentPrinter->PrintChecked(FRegister, kind);
    else
        DocumentPrinter->Print(documents.value(0).toString(), kind);
}

void TFDBCPeriodRegister::AddSeriesCommands()
{
    const struct
    {
        const char *Caption, *Icon;
        TPrintKind Kind;
    } commands[] = {{"Podgląd zaznaczonych", "document-print-preview", pkPreview},
                    {"Drukuj zaznaczone", "document-print", pkPrint},
                    {"Wyślij zaznaczone e-mailem", "mail-send", pkSendMail}};
    for (const auto &command : commands)
        AddAction(ForChosen({.Caption = command.Caption,
                             .Execute = [this, kind = command.Kind] { DocumentPrinter->PrintChecked(FRegister, kind); },
                             .Icon = command.Icon,
                             .Visible =
                                 [kind = command.Kind] {
                                     return CanPrintDocuments() && (kind != pkSendMail || ApplicationMailSender);
                                 }}),
                  "Wydruki");
}

TCommand TFDBCPeriodRegister::WithDocument(TCommand command, const std::function<bool()> &fits) const
{
    command.Enabled = [=, this] { return FRegister.HasRecords() && !IsShowingDeleted() && (!fits || fits()); };
    return command;
}

TCommand TFDBCPeriodRegister::OpensCard(const QString &caption, const QString &icon, int place,
                                        const std::function<QString()> &key) const
{
    return WithDocument({.Caption = caption,
                         .Execute = [=] { TPlaces::Place(place)->ModifyItem(key(), omEdit); },
                         .Icon = icon,
                         .Visible = [=] { return TPlaces::CanOpen(place); }},
                        [=] { return !key().isEmpty(); });
}
