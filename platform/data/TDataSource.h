#pragma once

#include <QList>
#include <QObject>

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

    /// Null once the dataset is gone.
    TDataSet *DataSet() const { return FDataSet; }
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
    TDataSet *FDataSet = nullptr;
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
    // A single row did; places count from 0. Views of long lists care about the difference.
    virtual void RowInserted(int place)
    {
        Q_UNUSED(place);
        DataSetChanged();
    }
    virtual void RowRemoved(int place)
    {
        Q_UNUSED(place);
        DataSetChanged();
    }
    /// The row's contents changed, and with them its place if the two differ.
    virtual void RowChanged(int from, int to)
    {
        Q_UNUSED(from);
        Q_UNUSED(to);
        DataSetChanged();
    }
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
    /// A note of the program's own, passed on by TDataSet::Notify.
    virtual void Notified(int note) { Q_UNUSED(note); }
    /// The source is being destroyed; DataSource() is null afterwards.
    virtual void SourceGone() { ActiveChanged(); }
    /// The dataset that follows this one through the link, when the link is there for that.
    virtual TDataSet *DetailDataSet() const { return nullptr; }

private:
    TDataSource *FDataSource = nullptr;
};
