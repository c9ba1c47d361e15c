#include "F_DBCDokumenty.h"

#include <QListWidget>

#include "C_Dokumenty.h"
#include "DocumentCommands.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/SidePanels.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/places/SysIds.h"

TFDBCDokumenty::TFDBCDokumenty(TShlDokumenty &list) : TFDBChild("FDBCDokumenty", siDokumenty, &list)
{
    SetCaptionSuffix("załączniki, listy, zdjęcia, notatki etc.");
    ShowDocumentLooks(*FGL(), list);
    QList<QAction *> actions;
    for (const TCommand &command : DocumentCommands(list, [] { return false; }))
        actions += AddAction(command);
    Tasks()->AddTaskButtons(actions.mid(0, actions.size() - 1));
    FOfKind.SetShell(&list);
    Tasks()->AddDetail(NewKindsList());
    AcceptDrops([&list](const TDropped &dropped) { AttachDropped(list, dropped); });
}

QWidget *TFDBCDokumenty::NewKindsList()
{
    auto *const kinds = new QListWidget;
    kinds->addItem(" <WSZYSTKIE>");
    for (const auto rows = SqlWork->OpenQuery("SELECT idn, Opis FROM rodzaje_doc ORDER BY Opis"); !rows->Eof();
         rows->Next())
        (new QListWidgetItem((*rows)["Opis"]->AsString(), kinds))->setData(Qt::UserRole, (*rows)["idn"]->Value());
    kinds->setCurrentRow(0);
    connect(kinds, &QListWidget::currentItemChanged, this, [this](const QListWidgetItem *item) {
        const QVariant kind = item ? item->data(Qt::UserRole) : QVariant();
        FOfKind.SetFilterText({"Rodzaj = ?", kind.toInt()});
        FOfKind.SetActive(kind.isValid());
        FOfKind.Caption = item ? "Rodzaj: " + item->text() : QString();
        FOfKind.ApplyToShell();
    });
    connect(kinds, &QAbstractItemView::clicked, this, [this] { FocusView(); }); // what he types next is sought there
    connect(&FOfKind, &TLocalFilterPersist::Cleared, kinds, [kinds] { kinds->setCurrentRow(0); });
    return kinds;
}
