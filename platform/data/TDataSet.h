#pragma once

#include <QObject>
#include <QVariant>

#include <functional>
#include <memory>
#include <optional>

#include "TField.h"

class TDataSource;
class TSqlResult;

enum TDataSetState { dsInactive, dsBrowse, dsEdit, dsInsert, dsSetKey, dsCalcFields, dsFilter, dsOpening };
enum TUpdateStatus { usUnmodified, usModified, usInserted, usDeleted };

enum TLocateOption { loCaseInsensitive = 1, loPartialKey = 2 };
Q_DECLARE_FLAGS(TLocateOptions, TLocateOption)
Q_DECLARE_OPERATORS_FOR_FLAGS(TLocateOptions)

/// Keys and clicks so far: all that follows from one of them is one change to whoever wants it taken back.
inline int HandPresses = 0;
enum THand { hdNone, hdChosen, hdTyped };
/// While a control hands over what somebody has typed or chosen there.
inline THand ByHand = hdNone;

/// Rows with a cursor. All rows of a result are held as the server sent them; a value is decoded when it is read.
/// TSQLDataSet reads them from a statement; TClientDataSet also changes, sorts, sums and saves them.
///
/// What happens to a dataset is told three ways: to derived classes by the hooks below (override and call the
/// inherited one), to the program by signals of the same names without "Do", to controls by data links.
class TDataSet : public QObject
{
    Q_OBJECT
public:
    explicit TDataSet(QObject *owner = nullptr);
    ~TDataSet() override;

    void Open() { SetActive(true); }
    void Close() { SetActive(false); }
    bool Active() const;
    void SetActive(bool active);
    /// Reads the rows again and stays on the row with the same key.
    virtual void Refresh();
    TDataSetState State() const;

    // Moving about. Leaving a row that is being edited posts it.
    void First();
    void Last();
    void Next() { MoveBy(1); }
    void Prior() { MoveBy(-1); }
    /// Moves the cursor; returns how far it went.
    int MoveBy(int distance);
    bool Bof() const;
    bool Eof() const;
    bool IsEmpty() const;
    int RecordCount() const;
    /// For who only shows it: the first rows may be here while the others are still on their way. All else waits for
    /// those.
    int CountSoFar() const;
    bool IsComplete() const;
    /// The place of the current row from 1; 0 when there is no row.
    int RecNo() const;
    void SetRecNo(int number);

    /// A row's place that survives sorting, filtering and re-reading of other rows; a text that can be kept.
    QString Bookmark() const;
    QString BookmarkAt(int row) const;
    bool BookmarkValid(const QString &bookmark) const;
    void GotoBookmark(const QString &bookmark);

    /// Goes to the first row whose fields (names with ";" between) have these values (a QVariantList for several).
    /// Repeated searches by the same fields are answered from an index.
    bool Locate(const QString &fields, const QVariant &values, TLocateOptions options = {});
    /// The values that row has in other fields, without moving; an invalid value when there is no such row.
    QVariant Lookup(const QString &keyFields, const QVariant &keyValues, const QString &resultFields) const;
    /// What people read instead of a value of this field: the name that a key stands for. Nothing where they read the
    /// value itself.
    virtual std::optional<QString> NameOf(const TField &field, const QVariant &value) const;
    /// For calculated fields: whether there is such a row, and while only some are added up, whether it is one of them.
    bool CountsAlong(const QString &keyFields, const QVariant &keyValues) const;

    /// The first row whose field is what somebody has typed so far, else goes with it: a text that begins so, a number
    /// or date that is not before it. -1 for none. At once in rows sorted by the field.
    int FindTyped(const TField *field, const QString &typed, Qt::CaseSensitivity = Qt::CaseInsensitive);

    // Changing rows
    void Edit();
    void Insert();
    void Append();
    void Post();
    void Cancel();
    void Delete();
    /// Posts a changed row, cancels an unchanged one.
    void CheckBrowseMode();
    /// Has controls write what was typed into the fields.
    void UpdateRecord();
    bool IsEditing() const;
    /// Something was written into the row being edited.
    bool Modified() const;
    /// And it holds something else now: who types a value once more has changed nothing.
    bool Differs() const;
    TUpdateStatus UpdateStatus() const;
    virtual bool CanModify() const { return false; }

    // Fields, in order; aggregates are not among them.
    const QList<TField *> &Fields() const;
    /// Only for a field that may be absent, such as one that a stored layout names: null then.
    TField *FindField(const QString &name) const;
    /// The field of that name; EUnknownField when there is none.
    TField *FieldByName(const QString &name) const;
    TField *operator[](const QString &name) const { return FieldByName(name); }
    /// The fields of a list of names with ";" between them.
    QList<TField *> FieldList(const QString &names) const;
    void ClearFields();
    /// Several values at once: a QVariantList when there is more than one name.
    QVariant FieldValues(const QString &names) const;
    void SetFieldValues(const QString &names, const QVariant &values);

    /// Rows shown are those for which the expression is true, written as SQL writes it: symbol LIKE 'A%' AND cena > 10.
    QString Filter() const;
    void SetFilter(const QString &expression);
    bool Filtered() const;
    void SetFiltered(bool filtered);
    /// A further test of the current row, in force while Filtered.
    void SetOnFilterRecord(std::function<bool(TDataSet *)> accept);

    /// What people have narrowed the list to, in force beside the filter that the program itself has set.
    void Narrow(const QString &expression);
    /// Whether either filter is in force, the program's or people's.
    bool HidesRows() const;

    /// Until EnableControls, controls are not told of changes; the outermost call tells them once.
    void DisableControls();
    void EnableControls();

    /// The open or closed datasets that follow the current row of this one.
    QList<TDataSet *> DetailDataSets() const;
    /// Passes a note of the program's own on to everything linked to this dataset.
    void Notify(int note);

    // Reading any row without moving the cursor: for models, sums and exports.
    /// The value in a row, counted from 0 in the order shown.
    QVariant ValueAt(int row, const TField *field) const;
    QString DisplayTextAt(int row, const TField *field) const;
    TUpdateStatus UpdateStatusAt(int row) const;
    /// Fields hold the values of that row while it reads.
    void ReadRow(int row, const std::function<void()> &read) const;
    /// A number that names the row wherever sorting and filtering put it, as its bookmark does; never 0. Rows read anew
    /// have others.
    quint64 RowIdAt(int row) const;
    /// The row with that number; -1 when it is not shown.
    int RowOfId(quint64 id) const;

    std::shared_ptr<TSqlResult> Result() const;

Q_SIGNALS:
    void BeforeOpen(TDataSet *dataSet);
    void AfterOpen(TDataSet *dataSet);
    void BeforeClose(TDataSet *dataSet);
    void AfterClose(TDataSet *dataSet);
    void BeforeScroll(TDataSet *dataSet);
    void AfterScroll(TDataSet *dataSet);
    void BeforeInsert(TDataSet *dataSet);
    void NewRecord(TDataSet *dataSet);
    void AfterInsert(TDataSet *dataSet);
    void BeforeEdit(TDataSet *dataSet);
    void AfterEdit(TDataSet *dataSet);
    void BeforePost(TDataSet *dataSet);
    void AfterPost(TDataSet *dataSet);
    void BeforeCancel(TDataSet *dataSet);
    void AfterCancel(TDataSet *dataSet);
    void BeforeDelete(TDataSet *dataSet);
    void AfterDelete(TDataSet *dataSet);
    void CalcFields(TDataSet *dataSet);

protected:
    // Hooks; the inherited one emits the signal. An error raised before the fact prevents it; one that comes after
    // opening, editing or inserting has begun takes that back.
    virtual void DoBeforeOpen() { Q_EMIT BeforeOpen(this); }
    virtual void DoAfterOpen() { Q_EMIT AfterOpen(this); }
    virtual void DoBeforeClose() { Q_EMIT BeforeClose(this); }
    virtual void DoAfterClose() { Q_EMIT AfterClose(this); }
    virtual void DoBeforeScroll() { Q_EMIT BeforeScroll(this); }
    virtual void DoAfterScroll() { Q_EMIT AfterScroll(this); }
    virtual void DoBeforeInsert() { Q_EMIT BeforeInsert(this); }
    virtual void DoOnNewRecord() { Q_EMIT NewRecord(this); }
    virtual void DoAfterInsert() { Q_EMIT AfterInsert(this); }
    virtual void DoBeforeEdit() { Q_EMIT BeforeEdit(this); }
    virtual void DoAfterEdit() { Q_EMIT AfterEdit(this); }
    virtual void DoBeforePost() { Q_EMIT BeforePost(this); }
    virtual void DoAfterPost() { Q_EMIT AfterPost(this); }
    virtual void DoBeforeCancel() { Q_EMIT BeforeCancel(this); }
    virtual void DoAfterCancel() { Q_EMIT AfterCancel(this); }
    virtual void DoBeforeDelete() { Q_EMIT BeforeDelete(this); }
    virtual void DoAfterDelete() { Q_EMIT AfterDelete(this); }
    virtual void DoOnCalcFields() { Q_EMIT CalcFields(this); }

    /// Raises when the row being edited must not be posted as it is.
    virtual void CheckRecord();

    /// Brings the rows and hands them to SetRows; without doing so it leaves the dataset closed.
    virtual void OpenCursor() = 0;
    virtual void CloseCursor() {}
    /// Fields are made from the result's columns when there are none yet.
    void SetRows(const std::shared_ptr<TSqlResult> &result);
    /// Shows more rows that were read already; false when there are none.
    virtual bool FetchMore() { return false; }
    /// The class of a field made from a result's column.
    virtual TField *NewField(TFieldType type) const;
    /// The fields have just been made from a result's columns: the place for those that are none, for labels and
    /// formats. Everything goes again when the dataset closes.
    virtual void CreateExtraFields() {}
    /// The values a new row has before anybody fills it in.
    virtual void InitRecord();
    /// Raises an error to refuse the new value of a field in the row being edited.
    virtual void ValidateField(TField *field);

private:
    friend class TAggregateField;
    friend class TAggregates;
    friend class TClientDataSet;
    friend class TDataSource;
    friend class TField;
    friend class TRowView;
    struct TPrivate;
    std::unique_ptr<TPrivate> D;
};
