#pragma once

#include <QObject>
#include <QPointer>

#include <functional>

#include "platform/data/TSqlText.h"

class TField;
class TGridList;
class TViewSearch;

/// How a typed letter begins a search; stored by name.
enum TGridSearchMode {
    gsmdFind,    // in a dialog
    gsmdDX,      // in the list itself, by the column it is sorted by
    gsmdDXSearch // on the server, by parts of texts
};

/// What a list does with letters typed into it. Alt+F3 lets people choose.
class TGridSearch : public QObject
{
    Q_OBJECT
public:
    explicit TGridSearch(TGridList *grid);

    TGridSearchMode Mode() const { return FMode; }
    /// Without a statement for the server's search the list itself is searched instead.
    void SetSearchMode(TGridSearchMode mode);

    /// Key of the rows, by which a record found elsewhere is located.
    QString KeyFieldName;
    /// Searched in the list; empty: the field it is sorted by.
    QString ListFieldName;
    /// Gives the records that go with a text; its columns are the key and what the user chooses from.
    std::function<TSqlText(const QString &text)> SimilarSQL;

    /// Typed, or as if it had been.
    void Type(const QString &text);
    bool IsLost() const;
    const QString &Typed() const;
    void End();
    bool IsOn() const;
    /// One checkable action for each mode.
    const QList<QAction *> &ModeActions() const { return FModeActions; }
    void ShowModeMenu();

private:
    TField *SearchedField() const;
    QList<TField *> OtherFields() const;
    bool Begin(const QString &text);

    TGridList *const FGrid;
    TViewSearch *const FInList;
    TGridSearchMode FMode = gsmdDX;
    QList<QAction *> FModeActions;
};
