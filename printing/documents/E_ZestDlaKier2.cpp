#include "E_ZestDlaKier2.h"

#include "platform/forms/TFormDialog.h"

namespace {

class TEZestDlaKier2 : public TFormDialog
{
public:
    explicit TEZestDlaKier2(const QString &vehicle) : TFormDialog("Uzupełnianie danych"), Pojazd(vehicle)
    {
        SetForm(Form{
            Text("Prosimy wypełnić poniższe pola lub zostawić je czyste jeśli wypełnienie nastąpi w sposón ręczny"),
            Input(Pojazd, "Pojazd:").Width(30), Input(Sporzadzil, "Sporządził:").Width(30),
            Input(Sprawdzil, "Sprawdził:").Width(30), Input(Wydal, "Wydał:").Width(30),
            Input(Odpowiedzialny, "Odpowiedzialny za załadunek:").Width(30)});
        AddButton("OK", mrOk);
    }

    QString Pojazd, Sporzadzil, Sprawdzil, Wydal, Odpowiedzialny;
};

} // namespace

void EditDriversStatement(QHash<QString, QVariant> &values, const QString &vehicle)
{
    TEZestDlaKier2 dialog(vehicle);
    dialog.exec();
    values.insert({{"V_Pojazd", dialog.Pojazd},
                   {"V_Sporzadzil", dialog.Sporzadzil},
                   {"V_Sprawdzil", dialog.Sprawdzil},
                   {"V_Wydal", dialog.Wydal},
                   {"V_Odpowiedzialny", dialog.Odpowiedzialny}});
}
