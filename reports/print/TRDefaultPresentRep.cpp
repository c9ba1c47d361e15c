#include "TRDefaultPresentRep.h"

#include "framework/props/IUser.h"
#include "shell/start/TOwnerApp.h"

TModule<TRDefaultPresentRep> RDefaultPresentRep;

/// Templates know up to four sets of rows by these names.
static const QStringList Sets{"frxDBUniversalOne", "frxDBUniversalTwo", "frxDBUniversalThree", "frxDBUniversalFour"};

bool TRDefaultPresentRep::OpenPresentData()
{
    const QString key = GetObjectKeyText();
    if (IsScenario("Kelt_WAZENIE")) {
        for (int set = 0; set < 3; ++set)
            OpenReportData(Sets[set], {"CALL fr_kelt_fv_spec('SPEC29', ?, '', '', ?)", key, QString::number(set + 1)});
    } else if (IsScenario("SL_ZLEC_KOSZTOWE")) {
        for (int set = 0; set < 4; ++set)
            OpenReportData(Sets[set], {"CALL fr_kelt_zest_zlec(?, ?, ?, '', '', '', '', '', '', '', '', ?)",
                                       "ZLEC.SET" + QString::number(set + 1), key, DialogOptionB.toString(), Scenario});
    } else {
        return false;
    }
    OpenCalls("frDBTowrCallValue", 3);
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
