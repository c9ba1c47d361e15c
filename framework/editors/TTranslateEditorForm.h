#pragma once

#include "framework/forms/TEOkCancelDlg.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"

/// The translations of the program's texts, and the key words that stand for other Polish texts. OK saves them.
class TTranslateEditorForm : public TEOkCancelDlg
{
    Q_OBJECT
public:
    /// The rows are those of the languages service.
    TTranslateEditorForm(TClientDataSet &translations, bool keysFirst);

protected:
    bool CanAccept() override;

private:
    /// Rows of one kind, to be changed and added to.
    struct TRows
    {
        TClientDataSet DataSet;
        TDataSource Source{nullptr, &DataSet};
    };
    void Share(TRows &rows, const QString &filter, const QString &targetLanguage);

    TClientDataSet &FAll;
    TRows FTranslations, FKeyWords;
    int FPage;
};

/// Mode "New" asks for the translation of one text, "Browse" shows all translations, "Keys" the key words. True when
/// something was saved.
bool EditTranslations(const QString &mode, const QString &text = {});
