#include "TMessageDialog.h"

namespace {

struct TAnswer
{
    TModalResult Result;
    const char *Caption;
    const char *Icon;
};

constexpr TAnswer Ok = {mrOk, "OK", "dialog-ok"};
constexpr TAnswer Yes = {mrYes, "&Tak", "dialog-ok-apply"};
constexpr TAnswer No = {mrNo, "&Nie", "dialog-close"};
constexpr TAnswer Retry = {mrRetry, "&Ponów próbę", "view-refresh"};
constexpr TAnswer Cancel = {mrCancel, "Anuluj", "dialog-cancel"};

struct TLook
{
    const char *Icon;
    std::vector<TAnswer> Answers;
};

const TLook &LookOf(TMessageKind kind)
{
    static const std::map<TMessageKind, TLook> looks = {
        {mkInfo, {"dialog-information", {Ok}}},
        {mkYesNo, {"dialog-question", {Yes, No}}},
        {mkYesNoCancel, {"dialog-question", {Yes, No, Cancel}}},
        {mkRetry, {"dialog-error", {Retry, Cancel}}},
        {mkError, {"dialog-error", {Ok}}},
        {mkErrorYesNo, {"dialog-error", {Yes, No}}},
        {mkWarning, {"dialog-warning", {Ok}}},
    };
    return looks.at(kind);
}

QLabel *Picture(const char *icon, int size)
{
    auto *const picture = new QLabel;
    picture->setPixmap(QIcon::fromTheme(QString::fromLatin1(icon)).pixmap(size, size));
    return picture;
}

} // namespace

TMessageDialog::TMessageDialog(const QString &text, const QString &detail, TMessageKind kind)
    : TFormDialog(ScreenMessageCaption())
{
    const TLook &look = LookOf(kind);
    const bool both = !text.isEmpty() && !detail.isEmpty();
    SetForm(Form{Row{Control(Picture(look.Icon, fontMetrics().height() * 5 / 2)),
                     both ? Column{Text(text).Heading(), Text(detail)} : Column{Text(text + detail)}}});
    for (const TAnswer &answer : look.Answers)
        AddButton(QString::fromUtf8(answer.Caption), answer.Result, QString::fromLatin1(answer.Icon));
}

void TMessageDialog::SetTechnicalText(const QString &text)
{
    Q_UNUSED(text);
}

void TMessageDialog::keyPressEvent(QKeyEvent *event)
{
    if (!event->modifiers() && !event->text().isEmpty()) {
        const QKeySequence key(Qt::ALT | Qt::Key(event->key()));
        for (QPushButton *button : findChildren<QPushButton *>())
            if (QKeySequence::mnemonic(button->text()) == key)
                return button->click();
    }
    TFormDialog::keyPressEvent(event);
}

QString ScreenMessageCaption()
{
    const QWidget *const window = QApplication::activeWindow();
    const QString caption = window && window->isVisible() ? window->windowTitle() : QString();
    return caption.isEmpty() ? QGuiApplication::applicationDisplayName() : caption;
}
