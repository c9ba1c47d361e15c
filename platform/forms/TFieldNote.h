#pragma once

#include <QLabel>
#include <QPointer>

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
