#pragma once

#include "C_DetalPim.h"
#include "framework/lists/TFDetailList.h"

/// The contacts below a list of contractors or persons, to write, call and edit from. It follows the list by itself:
///
///     AddDetail(new TFRDetalPim(list.Kontakty), "Kontakty");
class TFRDetalPim : public TFDetailList
{
    Q_OBJECT
public:
    explicit TFRDetalPim(TShellDetalPim &contacts);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void AddCommands();
    QString Current(const QString &column) const;
    void EditCurrentContacts();
    void EditHolder();
    void Call();

    TShellDetalPim &FContacts;
};
