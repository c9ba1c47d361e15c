#pragma once

#include <QTimer>
#include <QWidget>

#include <memory>

#include "TFormValue.h"

class QAbstractButton;
class QGridLayout;
class QHBoxLayout;

/// A description made into widgets. What the user types is taken over when he leaves the field; a text that is refused
/// stays where it is, with the reason below it.
class TFormView : public QWidget
{
    Q_OBJECT
public:
    explicit TFormView(const TFormElement &form, QWidget *owner = nullptr, const TFormSource &source = {});
    ~TFormView() override;

    /// Takes over what was typed last and looks whether anything is missing. False when a field refuses: it has the
    /// focus then.
    bool TakeOver();
    /// Gives variables back the values they had when the form was made.
    void Restore();
    /// Shows all values anew, except what is being typed.
    void Refresh();
    /// The control of a named field; null when there is none.
    QWidget *ControlOf(const QString &name) const;

Q_SIGNALS:
    /// A value was taken over.
    void Changed();

protected:
    void changeEvent(QEvent *event) override;

private:
    struct TEntry;
    struct TPart;
    struct TCell;

    // From the description to widgets
    QWidget *Fill(QWidget *holder, const std::vector<TFormElement> &elements, bool padded = false);
    void AddRow(QGridLayout *grid, int row, int columns, int captions, const TFormElement &element);
    void AddCell(const TCell &cell, const TFormElement &element);
    QWidget *Make(const TFormElement &element, const TCell &cell);
    QWidget *MakeField(const TElementProps &field, const TCell &cell);
    QWidget *MakeRow(const TFormElement &row, QWidget *owner);
    QWidget *MakePages(const TFormElement &pages, QWidget *owner);
    void Connect(QAbstractButton *button, const std::function<void()> &action);
    void FollowFont();
    void Space(QGridLayout *grid);
    void Space(QHBoxLayout *row);

    // Values
    void Bind(TEntry &entry);
    void Show(TEntry &entry);
    void ShowParts();
    void Begin(TEntry &entry);
    bool Take(TEntry &entry);
    void Refuse(TEntry &entry, const QString &reason);
    void Accept(TEntry &entry);

    TFormSource FSource;
    std::vector<std::unique_ptr<TEntry>> FEntries;
    std::vector<TPart> FParts;
    QTimer FPartsLater;
    QList<QGridLayout *> FGrids;
    QList<QHBoxLayout *> FRows;
};
