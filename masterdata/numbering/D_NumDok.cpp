#include "D_NumDok.h"

#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "platform/data/TDataSet.h"
#include "platform/data/TFieldRef.h"

TModule<TNumDokSupport> NumDokSupport{ssModules};

void TNumDokSupport::AssignNumber(const QString &document)
{
    SqlWork->ExecSQL({"CALL kelt_ng_tools('OPNG.number', ?, '', '', '', '', '')", document});
}

QString TNumDokSupport::FormatNumber(int kind, bool internal)
{
    SqlWork->ExecSQL({"CALL AutoNum_GetNumberText_OperDoc('', @_Numer, @_NumerText, '', ?, ?, 0, 1, 1, '', '', 0, '')",
                      internal ? "nrwewn" : "nrdokfin", kind});
    return SqlWork->GetStringValue("SELECT @_NumerText");
}

void TNumDokSupport::EnterNextNumber(const TDataSet &header, const QString &field)
{
    const auto value = [&](const char *name) { return header[name]->Value(); };
    SqlWork->ExecSQL({"CALL _Number_Before_Save(?, ?, ?, ?, ?, ?, ?, ?, ?, @_Numer, @_NumerText)", value("GUID"), field,
                      value("rodzaj"), value("zmagazynu"), value("domagazynu"), value("datawystaw"),
                      value("datawplywu"), value("RodzajDowodu"), value("RV_Id")});
    TFieldRef(header[field]).Assign(SqlWork->GetValue("SELECT @_NumerText"));
    if (field == "nrwewn")
        TFieldRef(header["nrwewn_int"]).Assign(SqlWork->GetValue("SELECT @_Numer"));
}

void EnterDrawnNumber(TField *number, const QString &text)
{
    TFieldRef(number).Assign(text);
    const QPointer<TDataSet> rows = number->DataSet();
    TSaveScope::AfterRollback(*SqlWork->GetConnection(), [=, name = number->FieldName(), row = rows->Bookmark()] {
        if (!rows || !rows->Active())
            return;
        std::optional<TDataSetPosition> position;
        if (rows->Bookmark() != row) {
            if (!rows->BookmarkValid(row))
                return;
            position.emplace(rows);
            rows->GotoBookmark(row);
        }
        const bool posted = !rows->IsEditing();
        TFieldRef(rows->FieldByName(name)).Assign(QString(""));
        if (posted)
            rows->Post();
    });
}
