#pragma once

#include <QMap>
#include <QWidget>

#include "platform/data/TSqlText.h"
#include "platform/forms/TPause.h"

class QLineEdit;
class TDataSetModel;
class TGridList;
class TTitleHeader;

/// The line below the titles of a list where a condition is typed for each column: a part of a text, or for numbers and
/// dates "10", ">10", "<=10", "<>10", "10..20". Only rows that meet all of them are shown; nobody asks the server.
class TGridFilterRow : public QWidget
{
    Q_OBJECT
public:
    explicit TGridFilterRow(TGridList &list);

    /// The user goes on typing there, or in the next column that can be filtered.
    void Edit(int column);
    void Clear();
    bool IsFiltering(const QString &fieldName) const;
    /// "Nazwa: rura, Cena: >10"
    QString InfoText() const;

    QSize sizeHint() const override;

Q_SIGNALS:
    void Changed(const TSqlText &condition);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    TDataSetModel &Model() const;
    bool CanFilter(int column) const;
    QRect CellRect(int column) const;
    void PlaceLine();
    /// The next column that can be filtered from that place among the titles on; -1 for none.
    int ColumnFrom(int place, int step) const;
    bool Pressed(const QKeyEvent &event);
    void Apply();

    TGridList &FList;
    TTitleHeader &FTitles;
    QLineEdit *const FLine;
    QString FEdited;               // the field whose condition is being typed
    QMap<QString, QString> FTexts; // by field
    QStringList FUnreadable;       // fields whose texts are no conditions
    TSqlText FCondition;
    TPause FDelay;
};
