#include "C_CopySource.h"

#include "documents/values/C_PositionRules.h"
#include "documents/values/C_RowChanges.h"
#include "platform/data/EError.h"

TNgTransact TCopySource::Start(std::optional<int> kind) const
{
    const QString key = FHeader["GUID"]->AsString();
    if (CheckDuplicateId("opng", "GUID", false, key))
        throw EError("Operacja o takim identyfikatorze już istnieje.");
    return {.Kind = kind.value_or(FHeader["rodzaj"]->AsInteger()),
            .KontrGUID = FHeader["KontrGUID"]->AsString(),
            .Currency = FHeader["Waluta"]->AsInteger(),
            .Rate = AmountOrZero(FHeader, "kurs"),
            .SourceWarehouse = IntegerOrZero(FHeader, "zmagazynu"),
            .TargetWarehouse = IntegerOrZero(FHeader, "domagazynu"),
            .GUID = key};
}

bool TCopySource::FillDocument(TOpenMode mode, TINgPoCOM &document)
{
    if (mode != omNew)
        return true;
    for (const char *const name : {"AkwizytorGUID", "platnikGUID", "sposobplatn", "spedycja", "info1", "info2",
                                   "zlecenieGUID", "areaGUID", "dotyczy"})
        if (const TField *const given = FHeader.FindField(name); given && !given->AsString().isEmpty())
            document.Set(name, given->Value());
    document.GetPoShell()->WriteUnheard(
        [&] { CopyPositionsTo(FPositions, *document.GetPoDataSet(), {.KeepGUID = true}); });
    return true;
}
