#pragma once

#include <QTableWidget>
#include <QTimer>

#include "platform/data/TDataSet.h"
#include "platform/data/TDataSource.h"

/// The current record of a dataset, a row for each field: its name and what it holds. Fields that nobody has given a
/// name are none of people's business.
class TDBGridV : public QTableWidget, private TDataLink
{
    Q_OBJECT
public:
    explicit TDBGridV(QWidget *owner = nullptr);

    using TDataLink::DataSet;
    using TDataLink::SetDataSource;

    /// Fields that lists do not show are left out.
    void SetHideInvisible(bool hide);
    bool HideInvisible() const { return FHideInvisible; }
    /// As lists show it, or as it is stored.
    void SetUseDisplayText(bool displayText);
    bool UseDisplayText() const { return FUseDisplayText; }

    const QStringList &FieldNames() const { return FFieldNames; }
    /// A line for each field: its name, "=" and the value.
    QString AllText() const;
    QString CurrentValueText() const;

Q_SIGNALS:
    /// The current record is another one, or changed.
    void RecordShown();

private:
    void ActiveChanged() override { Rebuild(); }
    void LayoutChanged() override { Rebuild(); }
    void RecordChanged(TField *field) override;

    void Rebuild();
    QString TextOf(const TField *field) const;
    /// Null once it is gone: fields are made anew whenever the dataset opens.
    TField *FieldOf(int row) const { return Active() ? DataSet()->FindField(FFieldNames[row]) : nullptr; }
    void ShowValue(int row);

    QStringList FFieldNames; // by row
    bool FHideInvisible = false, FUseDisplayText = true;
};

/// A small window beside a list that shows its current record.
class TFRecord : public QWidget
{
    Q_OBJECT
public:
    /// Belongs to the window it stays above.
    TFRecord(TDataSource *source, QWidget *window);

private:
    void AddMenu();
    void ShowPosition();
    /// Only the fields, without frame and buttons.
    void ShowOnlyVignette(bool only);

    TDBGridV *FGrid;
    QWidget *FBottom;
    QLabel *FPosition;
    QTimer FRest;
};
