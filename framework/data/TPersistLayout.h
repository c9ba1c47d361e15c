#pragma once

#include <QPointer>

#include "TFieldDefsCollection.h"
#include "framework/props/TStoredComponent.h"

/// How a user has arranged the list of a dataset: its columns, their order, captions, widths and formats, what it is
/// sorted by, and how it looks. It outlives the dataset's closing, and is kept in the user's profile. What he has not
/// touched stays as the program has it.
class TPersistLayout : public TStoredComponent
{
    Q_OBJECT
    Q_PROPERTY(TCollection *Fields READ Fields)
    Q_PROPERTY(QString IndexName MEMBER IndexName)
    Q_PROPERTY(QString IndexFieldNames MEMBER IndexFieldNames)
    Q_PROPERTY(QString IndexInfo MEMBER IndexInfo)
    Q_PROPERTY(QString Groups MEMBER Groups)
    Q_PROPERTY(QString Switches MEMBER Switches)
    Q_PROPERTY(bool Visual_LineHorizontal MEMBER Visual_LineHorizontal)
    Q_PROPERTY(bool Visual_LineVertical MEMBER Visual_LineVertical)
    Q_PROPERTY(int Visual_Color MEMBER Visual_Color)
    Q_PROPERTY(int Visual_ColorTag MEMBER Visual_ColorTag)
public:
    Q_INVOKABLE explicit TPersistLayout(QObject *owner = nullptr, TDataSet *dataSet = nullptr);

    TDataSet *DataSet() const { return FDataSet; }
    void SetDataSet(TDataSet *dataSet);

    TFieldDefsCollection Columns;
    /// As the program arranges them; none before the dataset was open.
    const TFieldDefsCollection &OwnColumns() const { return FOwnColumns; }
    QString IndexInfo;                  // "nazwa=0;cena=1", as TDBSortAgent has it
    QString IndexName, IndexFieldNames; // the order as older layouts have it
    // For the view that shows the list.
    QString Groups;   // fields by which it is grouped, with ";" between
    QString Switches; // as TGridSwitches has them
    bool Visual_LineHorizontal = true, Visual_LineVertical = false;
    int Visual_Color = 0, Visual_ColorTag = 0; // of the background and of checked rows, 0xBBGGRR; up to 0 the desktop's

    /// People type these rows in the order of their paper: another one is only for those that are being looked at.
    bool HasPassingOrder = false;

    /// Takes the dataset's arrangement over, and gives it back.
    void CaptureLayout();
    void ApplyLayout();
    /// Before the window that shows them goes: whoever hears of it is still there.
    void EndPassingOrder();

protected:
    QString PropsToText() override;
    void TextToProps(const QString &text) override;

private:
    TCollection *Fields() { return &Columns; }
    void ReadLines(const QString &text);
    void CaptureOwnLook();
    void ApplyOrder();

    QPointer<TDataSet> FDataSet;
    // As the program arranges the list.
    TFieldDefsCollection FOwnColumns;
    std::optional<QString> FOwnIndexInfo;
};
