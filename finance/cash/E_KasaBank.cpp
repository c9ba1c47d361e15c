#include "E_KasaBank.h"

#include "D_KasaBank.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "platform/data/EError.h"
#include "shell/places/SysIds.h"

TEKasaBank::TEKasaBank(TINgPoCOMKasaBank &document)
    : TEKwota("EKasaBank", document.IsCash() ? siKasa : siBank, document), FDocument(document)
{
}

bool TEKasaBank::HasContractor() const
{
    return !FDocument.IsOpening();
}

TFormElement TEKasaBank::Particulars()
{
    const TRaport &raport = FDocument.Raport();
    const bool cash = FDocument.IsCash();
    const QString desk = SqlWork->GetStringValue(
        {cash ? "SELECT nazwakasy FROM kasy WHERE idn = ?" : "SELECT NazwaKonta FROM banki WHERE Idn = ?",
         raport.Desk.Number});
    const auto checkDay = [this](const QVariant &) {
        if (const QString misplaced = FDocument.MisplacedDay(); !misplaced.isEmpty())
            throw EError(misplaced);
    };
    return Group{"Raport", Text([this] { return FDocument.Raport().Number; }),
                 Text(QString("%1: %2").arg(cash ? "Kasa" : "Rachunek", desk)),
                 Field("datawystaw", "Data:").Required().Check(checkDay),
                 Text(FDocument.IsCarriedOver() ? "Stan końcowy poprzedniego raportu"
                      : raport.IsOpen           ? ""
                                                : "Raport jest zamknięty: dokument można tylko obejrzeć")};
}

namespace {

class TNextRaport : public TEOkCancelDlg
{
public:
    TNextRaport(const QString &caption, const TFormElement &form, const std::function<bool()> &close)
        : TEOkCancelDlg(caption, form), FClose(close)
    {
    }

protected:
    bool CanAccept() override { return FClose(); }

private:
    const std::function<bool()> FClose;
};

} // namespace

bool AskNextRaport(const QString &closed, const QString &balance, QString &number, QDate &day,
                   const std::function<bool()> &close)
{
    QString proposed = number;
    const auto numberFollows = [&] { // unless it was typed
        if (number == proposed)
            number = proposed = NextRaportNumber(closed, day.year());
    };
    TNextRaport dialog("Zamknięcie raportu " + closed,
                       Form{Text("Stan końcowy: " + balance + "\nOd niego zacznie się następny raport."),
                            Input(number, "Następny raport:").Width(18).Required(),
                            Input(day, "Od dnia:").Required().OnChange(numberFollows)},
                       close);
    return dialog.Execute();
}
