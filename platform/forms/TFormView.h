#pragma once

#include <QTimer>
#include <QWidget>

#include <memory>

#include "TFormLayout.h"
#include "TFormValue.h"

class QAbstractButton;
class QToolButton;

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

    QWidget *MakeField(const TElementProps &field, QWidget *owner, const TFormLayout::TReasonPlace &place);
    void AddSideButtons(const TElementProps &field, QWidget *control, QWidget *holder);
    void LetChoose(QToolButton *button, QWidget *control);
    void Connect(QAbstractButton *button, const std::function<void()> &action);
    void TurnTo(const TElementProps &pages, int page);

    void Bind(TEntry &entry);
    void Show(TEntry &entry);
    void ShowParts();
    void Begin(TEntry &entry);
    bool Take(TEntry &entry);
    void Refuse(TEntry &entry, const QString &reason);
    void Accept(TEntry &entry);

    TFormSource FSource;
    std::vector<std::unique_ptr<TEntry>> FEntries;
    TFormLayout FLayout;
    QTimer FLater;
};
