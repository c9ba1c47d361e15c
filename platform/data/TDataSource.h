#pragma once

#include <QList>
#include <QObject>
#include <QPointer>

class TDataLink;
class TDataSet;
class TField;

/// Stands between a dataset and whatever shows or follows it, so that the dataset behind a window can be exchanged.
class TDataSource : public QObject
{
    Q_OBJECT
public:
    explicit TDataSource(QObject *owner = nullptr, TDataSet *dataSet = nullptr);
    ~TDataSource() override;

    TDataSet *DataSet() const;
    void SetDataSet(TDataSet *dataSet);

Q_SIGNALS:
    /// Another dataset, or it was opened, closed, or changed its state.
    void StateChange();
    /// The current row or its contents changed; with the field when only that one did.
    void DataChange(TField *field);
    /// Somebody is about to read what was typed: write it into the fields.
    void UpdateData();

private:
    friend class TDataLink;
    friend class TDataSet;
    QPointer<TDataSet> FDataSet;
    QList<TDataLink *> FLinks;
};

/// The dataset as one control, model or detail sees it. Override what it cares about; each is called after the fact.
class TDataLink
{
public:
    TDataLink() = default;
    virtual ~TDataLink();
    TDataLink(const TDataLink &) = delete;
    TDataLink &operator=(const TDataLink &) = delete;

    TDataSource *DataSource() const { return FDataSource; }
    void SetDataSource(TDataSource *source);
    TDataSet *DataSet() const;
    /// The dataset is there and open.
    bool Active() const;

protected:
    friend class TDataSource;
    friend class TDataSet;

    /// Opened, closed or exchanged.
    virtual void ActiveChanged() {}
    /// Browse, edit or insert began or ended.
    virtual void EditingChanged() {}
    /// Rows came, went or changed their order: read everything anew.
    virtual void DataSetChanged() { RecordChanged(nullptr); }
    /// The current row moved by that many places.
    virtual void DataSetScrolled(int distance)
    {
        Q_UNUSED(distance);
        RecordChanged(nullptr);
    }
    /// The current row's contents changed; a single field's, or all when null.
    virtual void RecordChanged(TField *field) { Q_UNUSED(field); }
    /// Fields were added, removed or are shown differently.
    virtual void LayoutChanged() {}
    /// The dataset wants to leave the current row or save it: write what was typed into its fields, or raise.
    virtual void UpdateData() {}
    /// The source is being destroyed; DataSource() is null afterwards.
    virtual void SourceGone() { ActiveChanged(); }

private:
    TDataSource *FDataSource = nullptr;
};
