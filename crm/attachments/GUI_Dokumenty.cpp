#include "E_Dokumenty.h"
#include "FR_Dokumenty.h"
#include "F_DBCDokumenty.h"
#include "shell/places/TDBPlaces.h"

namespace {

/// The place's context is the record that documents belong to: see masterdata/C_Attachments.h.
class TDBPlacesDokumenty : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    bool Browse(const QVariant &context) override
    {
        const TDocumentLink link = TDocumentLink::OfContext(context);
        if (link.Key.isEmpty())
            return TDBPlaces::Browse(context);
        if (!MayWithDocumentsOf(link.Table, daSee))
            throw EError(NoRightToAttachments);
        ShowLinkedDocuments(link);
        return true;
    }

protected:
    bool PrepareEdit(TClientDataSetBrowseShell &record, const QVariant &key, TOpenMode mode) override
    {
        if (mode == omDelete)
            record.RightName.clear(); // the record itself asks: who has added a document may delete it
        if (!TDBPlaces::PrepareEdit(record, key, mode))
            return false;
        const QStringList files = record.Context.toMap().value("Pliki").toStringList();
        if (mode != omNew || files.isEmpty())
            return true;
        auto &document = static_cast<TShlEDokumenty &>(record);
        document.AddFiles(files);
        return !document.Files().isEmpty();
    }
};

} // namespace

static TAreaPlaces DocumentPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesDokumenty>({.SysId = siDokumenty,
                                    .Caption = "Dokumenty",
                                    .Icon = "mail-attachment",
                                    .Right = AttachmentsRight,
                                    .Menu = amEwidencja,
                                    .Turn = 14,
                                    .List = ListOf<TFDBCDokumenty, TShlDokumenty>(),
                                    .Card = CardOf<TEDokumenty, TShlEDokumenty>(),
                                    .CanDelete = true,
                                    .Names = {"SELECT Nazwa FROM dokumenty WHERE GUID = ?"},
                                    .SearchFields = "Nazwa"});
});
