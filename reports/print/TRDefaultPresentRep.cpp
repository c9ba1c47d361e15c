#include "TRDefaultPresentRep.h"

#include "framework/props/IUser.h"
#include "shell/start/TOwnerApp.h"

TModule<TRDefaultPresentRep> RDefaultPresentRep;

/// Templates know up to four sets of rows by these names.
static const QStringList Sets{"frxDBUniversalOne", "frxDBUniversalTwo", "frxDBUniversalThree", "frxDBUniversalFour"};
/// Some call the first one otherwise.
static const QStringList FirstSet{"frDBNg", "frDBNalepki", "frxDBTowrPres_UniversalOne", "frxDBTowrPres_UniversalTwo"};

bool TRDefaultPresentRep::OpenPresentData()
{
    const QString key = GetObjectKeyText();
    const auto open = [this](int set, const TSqlText &sql) {
        TClientDataSet &rows = OpenReportData(Sets[set], sql);
        for (const QString &name : set == 0 ? FirstSet : QStringList())
            AddReportData(name, &rows);
    };
    if (IsScenario("Kelt_WAZENIE")) {
        for (int set = 0; set < 3; ++set)
            open(set, {"CALL fr_kelt_fv_spec('SPEC29', ?, '', '', ?)", key, QString::number(set + 1)});
    } else if (IsScenario("SL_ZLEC_KOSZTOWE")) {
        for (int set = 0; set < 4; ++set)
            open(set, {"CALL fr_kelt_zest_zlec(?, ?, ?, '', '', '', '', '', '', '', '', ?)",
                       "ZLEC.SET" + QString::number(set + 1), key, DialogOptionB.toString(), Scenario});
    } else {
        return false;
    }
    OpenCalls({"frDBTowrCallValue", "frDBTowrCallValue2", "frDBTowrCallValue3"});
    return true;
}

void TRDefaultPresentRep::GetVariable(const QString &name, QVariant &value)
{
    TRPresentRepPersist::GetVariable(name, value);
    if (name == "Firma")
        value = OwnerApp.Name;
    else if (name == "V_UserName")
        value = User->GetFullName();
    else if (name == "V_DataWykonania" || name == "V_NumerMagazynu")
        value = QString();
}
