#pragma once

#include <QHash>
#include <QObject>
#include <QPointer>
#include <QVariant>

#include <functional>

class TDataSet;
class TField;

/// Rows under the name by which templates call them. The name, and the rows behind it, may change while a report runs.
class TReportDataSet : public QObject
{
    Q_OBJECT
public:
    TReportDataSet(const QString &name, QObject *owner) : QObject(owner) { setObjectName(name); }

    QString Name() const { return objectName(); }

    /// Goes to a row, counted from 0; without such a row stays on the last one and gives false.
    virtual bool MoveTo(int row) = 0;
    virtual bool HasField(const QString &name) const = 0;
    virtual QVariant Value(const QString &field) const = 0;
    /// As the field is shown elsewhere.
    virtual QString DisplayText(const QString &field) const = 0;
    /// Changes when the rows have been replaced by others.
    virtual int Version() const { return 0; }

    // Called while a report walks through the rows: the place to bring what belongs to the row.
    std::function<void()> OnFirst;
    std::function<void()> OnNext;
    std::function<void()> OnEof;
};

/// A dataset of the program. A closed one is opened when a report needs it, and stays open.
class TDBReportDataSet : public TReportDataSet
{
    Q_OBJECT
public:
    explicit TDBReportDataSet(const QString &name, TDataSet *dataSet = nullptr, QObject *owner = nullptr);

    TDataSet *DataSet() const;
    void SetDataSet(TDataSet *dataSet);

    bool MoveTo(int row) override;
    bool HasField(const QString &name) const override { return Field(name) != nullptr; }
    QVariant Value(const QString &field) const override;
    QString DisplayText(const QString &field) const override;
    int Version() const override { return FVersion; }

private:
    TField *Field(const QString &name) const;
    void Forget();

    QPointer<TDataSet> FDataSet;
    mutable QHash<QString, TField *> FFields;
    int FRow = -1;
    int FVersion = 0;
};
