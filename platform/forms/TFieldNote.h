#pragma once

#include <QElapsedTimer>
#include <QLabel>
#include <QPointer>

class QKeyEvent;

/// Why a field refuses its text. It lies over the window beside the field, so that nothing has to make room for it,
/// keeps clear of where the user types, and is seen whenever its field is.
class TFieldNote : public QLabel
{
public:
    TFieldNote(QWidget *field, const QString &text);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    void Follow();

    QPointer<QWidget> FField;
};

/// Who looks at his paper goes on with the next value, and would put it in place of the refused one. It goes nowhere,
/// nor does what follows, until he stops to look or presses another key.
class TRefusal
{
public:
    void Begin() { FLastKey.start(); }
    void End() { FLastKey.invalidate(); }
    bool IsTypedOn(const QKeyEvent &key);

private:
    QElapsedTimer FLastKey; // that was not taken
};
