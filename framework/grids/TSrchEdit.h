#pragma once

#include <QObject>

#include "platform/forms/TPause.h"

class QAbstractItemView;
class QLineEdit;
class TDataSource;

/// Finds rows while somebody types: the dataset goes to the first row whose field begins so, and the rest of its text
/// is proposed behind what was typed. Without such a row the field turns grey and the dataset stays where it is.
class TSrchEdit : public QObject
{
public:
    /// The arrows move about in the list of rows, when there is one.
    TSrchEdit(QLineEdit *edit, TDataSource *source, QAbstractItemView *rows = nullptr);

    /// The first of several names counts; empty: the field the rows are sorted by.
    QString SrchFieldName;
    bool CaseSensitive = false;

    /// At once; typing waits for a pause.
    void Search();
    /// Without waiting any longer for a pause.
    void Finish()
    {
        if (FTimer.isActive())
            Search();
    }
    /// As if it had just been typed.
    void Type(const QString &text);
    /// The text, all of it selected, without searching.
    void SetText(const QString &text);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QString FieldName() const;
    void Typed();
    void FollowRow();
    void ShowFound(bool found);

    QLineEdit *const FEdit;
    TDataSource *const FSource;
    TPause FTimer;
    bool FSearching = false;
    bool FDeleting = false; // nothing is proposed then, or it could not be deleted
};
