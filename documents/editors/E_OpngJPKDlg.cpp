#include "E_OpngJPKDlg.h"

#include "framework/data/SqlWork.h"
#include "framework/forms/TEOkCancelDlg.h"

namespace {

struct TOpngJPK
{
    bool P19 = false;
    QString P19a, P19b, P19c, P22b, P22c;
    QDate P22a;
};

class TEOpngJPKDlg : public TEOkCancelDlg
{
public:
    explicit TEOpngJPKDlg(const QString &document) : TEOkCancelDlg("Dodatkowe dane do JPK"), FDocument(document)
    {
        const QVariantList stored = SqlWork->GetRowValues(
            {"SELECT jpkP19, jpkP19a, jpkP19b, jpkP19c, jpkP22a, jpkP22b, jpkP22c FROM opng_ext WHERE guid = ?",
             document});
        if (!stored.isEmpty())
            FData = {stored[0].toBool(),   stored[1].toString(), stored[2].toString(), stored[3].toString(),
                     stored[5].toString(), stored[6].toString(), stored[4].toDate()};
        const auto isExempt = [this] { return FData.P19; };
        const auto text = [](QString &value, int size, const QString &label) {
            return Column{Text(label), Input(value).Wide().MaxLength(size)};
        };
        SetForm(Form{
            Group{"Zwolnienie od podatku",
                  Input(FData.P19, "Dostawa towarów lub świadczenie usług zwolnionych od podatku na podstawie art. 43 "
                                   "ust. 1, art. 113 ust. 1 i 9 albo przepisów wydanych na podstawie art. 82 ust. 3"),
                  text(FData.P19a, 255,
                       "Przepis ustawy albo aktu wydanego na podstawie ustawy, na podstawie którego podatnik stosuje "
                       "zwolnienie od podatku:")
                      .Enabled(isExempt),
                  text(FData.P19b, 255,
                       "Przepis dyrektywy 2006/112/WE, który zwalnia od podatku taką dostawę towarów lub takie "
                       "świadczenie usług:")
                      .Enabled(isExempt),
                  text(FData.P19c, 255,
                       "Inna podstawa prawna wskazująca na to, że dostawa towarów lub świadczenie usług korzysta ze "
                       "zwolnienia:")
                      .Enabled(isExempt)},
            Group{
                "Nowy środek transportu", Input(FData.P22a, "Data dopuszczenia nowego środka transportu do użytku:"),
                text(FData.P22b, 64,
                     "Przebieg pojazdu (w przypadku pojazdów lądowych, o których mowa w art. 2 pkt 10 lit. a ustawy):"),
                text(FData.P22c, 64,
                     "Liczba godzin roboczych używania nowego środka transportu (w przypadku jednostek pływających, o "
                     "których mowa w art. 2 pkt 10 lit. b, \noraz statków powietrznych, o których mowa w art. 2 pkt 10 "
                     "lit. c ustawy):")}});
    }

protected:
    bool CanAccept() override // what can't be saved stays on the screen
    {
        SqlWork->ExecSQL({"INSERT INTO opng_ext (guid, jpkP19, jpkP19a, jpkP19b, jpkP19c, jpkP22a, jpkP22b, jpkP22c) "
                          "VALUES (?, ?, ?, ?, ?, ?, ?, ?) ON DUPLICATE KEY UPDATE jpkP19 = VALUES(jpkP19), "
                          "jpkP19a = VALUES(jpkP19a), jpkP19b = VALUES(jpkP19b), jpkP19c = VALUES(jpkP19c), "
                          "jpkP22a = VALUES(jpkP22a), jpkP22b = VALUES(jpkP22b), jpkP22c = VALUES(jpkP22c)",
                          FDocument, int(FData.P19), FData.P19a, FData.P19b, FData.P19c,
                          FData.P22a.isValid() ? QVariant(FData.P22a) : QVariant(), FData.P22b, FData.P22c});
        return true;
    }

private:
    const QString FDocument;
    TOpngJPK FData;
};

} // namespace

bool EditOpngJPK(const QString &document)
{
    return TEOpngJPKDlg(document).Execute();
}

void DropOpngJPK(const QString &document)
{
    SqlWork->ExecSQL({"DELETE FROM opng_ext WHERE guid = ?", document});
}
