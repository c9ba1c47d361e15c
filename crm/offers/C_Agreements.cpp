#include "C_Agreements.h"

#include "crm/attachments/C_CrmDoc.h"
#include "crm/model/C_EventCommands.h"
#include "framework/editors/TShellXMLData.h"
#include "framework/editors/TXMLForm.h"

QString AgreementForm(TKindKey kind)
{
    if (kind == OfferKind)
        return "Forms_Oferty.xml";
    if (kind.Kind == rzOrder)
        return "Forms_Zlec_VNK.xml";
    return kind == ContractKind ? "Forms_Kontrakt_VNK.xml" : "";
}

static std::optional<TAgreement> ReadFormValues(const QString &event, const QString &version)
{
    const auto kind = GetEventKind(event);
    TShellXMLData values;
    values.Model = AgreementModel;
    values.Parent_GUID = event;
    values.Ver = version;
    if (version.isEmpty())
        values.LastVersion();
    values.OpenVersion(values.Ver);
    if (!kind || !values.HasRecords())
        return {};
    TXMLForm form;
    form.LoadFromFile(AgreementForm(*kind));
    form.ImportValues(*values.GetDataSet());
    return TAgreement{values.Ver, form.GetDataPacket()};
}

std::optional<TAgreement> ReadAgreement(const QString &event, const QString &version)
{
    if (auto values = ReadFormValues(event, version))
        return values;
    TShlCrmDoc documents;
    documents.SetEventGUID(event);
    documents.Reload();
    if (!version.isEmpty() && !documents.Locate("Wersja", version.toInt()))
        return {};
    while (version.isEmpty() && !documents.GetDataSet()->Bof() && !documents.IsForm())
        documents.GetDataSet()->Prior();
    if (!documents.IsForm())
        return {};
    return TAgreement{documents["Wersja"]->AsString(), documents.Packet()};
}
