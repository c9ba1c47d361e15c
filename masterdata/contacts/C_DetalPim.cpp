#include "C_DetalPim.h"

#include "framework/data/Columns.h"
#include "masterdata/persons/C_Osoby.h"
#include "shell/places/SysIds.h"

static const QString NoNumbers = "˙";

TShellDetalPim::TShellDetalPim(TClientDataSetBrowseShell *master, const QString &masterLinkField)
    : OwnerKind(OwnerKindOfLink(masterLinkField))
{
    SetupShell(kmList, {}, "KontrGUID;OsobaGUID");
    SetMasterShell(master);
    Permissions = {};
    const auto numbers = [](const char *name, const char *label) {
        return Col(name, label, 22).OnGetText([](TField *field, QString &text, bool) {
            text = field->AsString().remove(NoNumbers);
        });
    };
    FieldDefs() = {
        Col("Nazwa_NazwiskoImiona", "Nazwa / Nazwisko", 30),
        Col("Stanowisko", "Stanowisko", 18),
        numbers("A_Tel", "Numery telefonów"),
        numbers("A_Gsm", "Numery telefonów komórkowych"),
        Col("A_Email", "Adresy e-mail", 30),
        Col("A_www", "Adresy WWW", 24),
        numbers("A_Fax", "Numery faksów"),
        Col("ZakresZadan", "Zakres zadań", 20).Needs(PersonalDataRights),
        Col("nazwa_dzialu", "Nazwa działu", 16),
        Col("Dzial_Opis", "Dział", 16).Hidden(),
        Col("PriorytetOsoby", "Priorytet Osoby").Hidden(),
    };
}

QStringList TShellDetalPim::Addresses(const QString &column) const
{
    static const QRegularExpression comma("\\s*,\\s*");
    if (!HasRecords())
        return {};
    return FieldByName(column)->AsString().remove(NoNumbers).trimmed().split(comma, Qt::SkipEmptyParts);
}

TSqlText TShellDetalPim::PrepareBaseSQL()
{
    return {"CALL PIM_E_Tool('FR_DETAL', ?, ?)", QString(QChar(char(OwnerKind))), "" + MasterKey()};
}

void TShellDetalPim::AfterOpenHook()
{
    GetDataSet()->SetFilter("niewidoczna_w_HR = 0");
    GetDataSet()->SetFiltered(!MaySeeHiddenPersons());
}

void TShellDetalPim::RecordsChanged(int place, const QVariantList &)
{
    if (place == siKontakty || place == siHR || place == siKontrahent)
        ReopenKeepPosition();
}
