#include "E_ShowPhoneNumber.h"

#include "C_PhoneNumber.h"
#include "framework/props/IUser.h"
#include "masterdata/contractors/ICrm.h"
#include "platform/forms/TFormDialog.h"
#include "shell/places/TDBPlaces.h"

TPhoneDialogResult ShowPhoneNumberDialog(const QString &contractorGUID, const QString &number,
                                         const QString &description)
{
    auto *const figures = new QLabel(number);
    QFont large = figures->font();
    large.setPointSizeF(large.pointSizeF() * 3);
    large.setBold(true);
    figures->setFont(large);
    figures->setTextInteractionFlags(Qt::TextSelectableByMouse);

    TFormDialog dialog("Numer telefonu....");
    dialog.SetForm(Form{Text(description).Heading(), Control(figures)});
    dialog.AddSideButton(
        "Zadzwoń", [&] { DialNumber(number); }, "call-start");
    if (!contractorGUID.isEmpty() && Crm->MayAddEvents())
        dialog.AddSideButton(
            "Stwórz notatkę",
            [&] { Crm->NewNote(contractorGUID, QString("Telefon - %1 nr: %2\n").arg(description, number)); },
            "view-pim-notes");
    if (!contractorGUID.isEmpty() && TPlaces::CanOpen(siKontrahent))
        dialog.AddButton("Przejdź do &karty kontrah.", pdContractor);
    if (!contractorGUID.isEmpty() && TPlaces::CanOpen(siZgloszenia))
        dialog.AddButton("Przejdź do &zgłoszeń kontrah.", pdTickets);
    dialog.AddButton("Zamknij", pdClosed);
    dialog.SetDefaultResult(pdClosed);
    return TPhoneDialogResult(dialog.exec());
}

void ShowPhoneNumber(const QString &contractor, const QString &number, const QString &whose)
{
    const TPhoneDialogResult next = ShowPhoneNumberDialog(contractor, number, whose);
    if (next == pdContractor)
        TPlaces::Place(siKontrahent)->ModifyItem(contractor, omEdit);
    else if (next == pdTickets)
        TPlaces::Place(siZgloszenia)->Browse(contractor);
}
