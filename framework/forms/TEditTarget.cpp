#include "TEditTarget.h"

#include <QMenuBar>
#include <QPlainTextEdit>
#include <QTextEdit>

QWidget *FocusBehindMenus()
{
    static QPointer<QWidget> last;
    static constexpr auto isMenu = [](const QWidget *widget) {
        return qobject_cast<const QMenu *>(widget) || qobject_cast<const QMenuBar *>(widget);
    };
    [[maybe_unused]] static const auto follows =
        QObject::connect(qApp, &QApplication::focusChanged, qApp, [](QWidget *from, QWidget *) {
            if (from && !isMenu(from))
                last = from;
        });
    QWidget *const focus = QApplication::focusWidget();
    return isMenu(focus) ? last.data() : focus;
}

TEditTarget TEditTarget::Focused(const QWidget *window)
{
    QWidget *control = FocusBehindMenus();
    if (!control || !window->isAncestorOf(control))
        return {};
    if (auto *const combo = qobject_cast<QComboBox *>(control))
        control = combo->lineEdit();
    else if (qobject_cast<QAbstractSpinBox *>(control))
        control = control->findChild<QLineEdit *>();
    TEditTarget target;
    if (qobject_cast<QLineEdit *>(control) || qobject_cast<QTextEdit *>(control) ||
        qobject_cast<QPlainTextEdit *>(control))
        target.FControl = control;
    return target;
}

/// Where the selection begins and ends.
static std::pair<int, int> Selection(const QWidget *control)
{
    if (const auto *const line = qobject_cast<const QLineEdit *>(control)) {
        if (line->hasSelectedText())
            return {line->selectionStart(), line->selectionEnd()};
        return {line->cursorPosition(), line->cursorPosition()};
    }
    const auto *const text = qobject_cast<const QTextEdit *>(control);
    const QTextCursor cursor = text ? text->textCursor() : static_cast<const QPlainTextEdit *>(control)->textCursor();
    return {cursor.selectionStart(), cursor.selectionEnd()};
}

bool TEditTarget::Can(TDBGUIType type) const
{
    const bool readOnly = FControl->property("readOnly").toBool();
    const auto [begin, end] = Selection(FControl);
    switch (type) {
    case gtEditCopy:
        return begin < end;
    case gtEditCut:
        return begin < end && !readOnly;
    case gtEditPaste:
        return !readOnly && !QGuiApplication::clipboard()->text().isEmpty();
    default:
        return type == gtEditSelectAll;
    }
}

void TEditTarget::Do(TDBGUIType type) const
{
    static constexpr const char *slots_[] = {"selectAll", "copy", "cut", "paste"};
    QMetaObject::invokeMethod(FControl, slots_[type]);
}

QString TEditTarget::Text() const
{
    const auto *const line = qobject_cast<const QLineEdit *>(FControl);
    return line ? line->text() : FControl->property("plainText").toString();
}

bool TEditTarget::Find(const QString &text, bool matchCase, bool wholeWords, bool forward) const
{
    if (auto *const line = qobject_cast<QLineEdit *>(FControl)) {
        QString pattern = QRegularExpression::escape(text);
        if (wholeWords)
            pattern = QStringLiteral("\\b%1\\b").arg(pattern);
        const QRegularExpression expression(pattern, matchCase ? QRegularExpression::NoPatternOption
                                                               : QRegularExpression::CaseInsensitiveOption);
        const auto [begin, end] = Selection(line);
        const int place = forward     ? line->text().indexOf(expression, end)
                          : begin > 0 ? line->text().lastIndexOf(expression, begin - 1)
                                      : -1;
        if (place >= 0)
            line->setSelection(place, text.size());
        return place >= 0;
    }
    QTextDocument::FindFlags flags;
    flags.setFlag(QTextDocument::FindCaseSensitively, matchCase);
    flags.setFlag(QTextDocument::FindWholeWords, wholeWords);
    flags.setFlag(QTextDocument::FindBackward, !forward);
    if (auto *const rich = qobject_cast<QTextEdit *>(FControl))
        return rich->find(text, flags);
    return static_cast<QPlainTextEdit *>(FControl.data())->find(text, flags);
}
