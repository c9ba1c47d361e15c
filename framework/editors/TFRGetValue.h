#pragma once

#include <QWidget>

#include "framework/filters/TEditVariants.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/Form.h"

class TFormView;

/// Asks for the values that stand on one page of a list, below each other by section. Its menu sorts them.
class TFRGetValue : public QWidget
{
    Q_OBJECT
public:
    explicit TFRGetValue(QWidget *owner = nullptr);

    /// The empty name is that of the page "*".
    void SetValues(const TEditVariants &values, const QString &page);
    void SetReadOnly(bool readOnly);
    /// Copies what was entered into the list. False when a field refuses.
    bool WriteBack(TEditVariants &values);

private:
    struct TAnswer
    {
        QString Id, Field;
    };

    void AddField(const TEditVarItem &item);
    void BuildEditors(const TEditVariants &values);
    void OfferOrders(const QString &what, bool &byName);
    void ShowEditors();

    QString FPage;
    QList<TAnswer> FAnswers;
    TClientDataSet FFields;
    TDataSource FSource;
    TFormElement FForm{feColumn};
    TFormView *FView = nullptr;
    bool FSectionsByName = false, FValuesByName = false;
    bool FReadOnly = false;
};
