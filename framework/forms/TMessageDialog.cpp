#include "TMessageDialog.h"

#include <QPlainTextEdit>

#include "platform/data/TSQLConnection.h"
#include "platform/forms/Mnemonics.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TFieldNote.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TSwiftHands.h"

namespace {

struct TAnswer
{
    TModalResult Result;
    const char *Caption;
};

constexpr TAnswer Ok = {mrOk, "OK"};
constexpr TAnswer Yes = {mrYes, "&Tak"};
constexpr TAnswer No = {mrNo, "&Nie"};
constexpr char NoBeforeOffer[] = "Ni&e";
constexpr TAnswer Retry = {mrRetry, "&Ponów próbę"};
constexpr TAnswer Cancel = {mrCancel, "Anuluj"};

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
        {mkSeenOrTicked, {"dialog-question", {{mrYes, "Tylko &widoczne"}, {mrNo, "Wszystkie &zaznaczone"}, Cancel}}},
        {mkRetry, {"dialog-error", {Retry, Cancel}}},
        {mkError, {"dialog-error", {Ok}}},
        {mkErrorYesNo, {"dialog-error", {Yes, No}}},
        {mkWarning, {"dialog-warning", {Ok}}},
        {mkGoOn, {"dialog-question", {Yes, No}}},
        {mkOffer, {"dialog-question", {Yes, No}}},
    };
    return looks.at(kind);
}

/// Large type is for a line or two.
bool IsShort(const QString &text)
{
    return text.size() < 100 && !text.contains(QLatin1Char('\n'));
}

QLabel *Picture(const char *icon, int size)
{
    auto *const picture = new QLabel;
    picture->setPixmap(QIcon::fromTheme(QString::fromLatin1(icon)).pixmap(size, size));
    return picture;
}

/// Questions that somebody has answered by a letter, whatever they were about, and remarks that he has read. He knows
/// that they come.
QSet<QString> &KnownQuestions()
{
    static QSet<QString> known;
    return known;
}

} // namespace

TMessageDialog::TMessageDialog(const QString &text, const QString &detail, TMessageKind kind)
    : TFormDialog(ScreenMessageCaption()), FTechnicalText(new QPlainTextEdit),
      FAsked(QString(text).remove(QRegularExpression("\"[^\"]*\"|\\d"))), FSubject(std::exchange(Subject, {}))
{
    const TLook &look = LookOf(kind);
    const int line = fontMetrics().height();
    TFormElement words = Text(text + detail);
    if (!text.isEmpty() && !detail.isEmpty())
        words = Column{IsShort(text) ? Text(text).Heading() : Text(text), Text(detail)};
    FTechnicalText->setReadOnly(true);
    SetForm(Form{Row{Control(Picture(look.Icon, line * 5 / 2)), words},
                 Control(FTechnicalText).Visible([this] { return FTechnical; })});
    for (const TAnswer &answer : look.Answers)
        AddAnswer(QString::fromUtf8(OfferFollows && kind == mkYesNo && answer.Result == mrNo ? NoBeforeOffer
                                                                                             : answer.Caption),
                  answer.Result);
    setProperty(Signs::Foreseen, kind == mkGoOn);
    setProperty(Signs::Offers, kind == mkOffer);
    setProperty(Signs::Keeps, kind == mkYesNoCancel);
    setProperty(Signs::Tells, look.Answers.size() == 1);
    setProperty(Signs::Known, KnownQuestions().contains(FAsked));
    FPause.start();
    FAnswer.setSingleShot(true);
    FAnswer.callOnTimeout([this] { FAnswered->click(); });
}

void TMessageDialog::AddTechnicalText(const QString &text)
{
    FTechnicalText->setPlainText(text);
    AddSideButton(QStringLiteral("&Szczegóły"), [this] {
        FTechnical = !FTechnical;
        View()->Refresh();
    });
}

static bool LeadsOn(int key)
{
    return (key >= Qt::Key_Left && key <= Qt::Key_Down) || key == Qt::Key_Tab || key == Qt::Key_Backtab;
}

/// In a card that waits for the answer.
static bool IsOfFieldBelow(const QWidget &question, const QKeyEvent &letter)
{
    const QWidgetList windows = QApplication::topLevelWidgets();
    return std::ranges::any_of(windows, [&](const QWidget *window) {
        return window != &question && window->isModal() && window->isVisible() &&
               HasFieldOf(*window, letter.keyCombination());
    });
}

bool TMessageDialog::IsTypedBelow(const QKeyEvent &key)
{
    if (key.modifiers() != Qt::AltModifier || UseOf(key) == kuModifier || FAnswer.isActive())
        return false;
    if (property(Signs::Leaves).toBool())
        return false;   // behind Escape nobody types on in that card
    FHoldsText = false; // another value follows
    const bool isBlind = FPause.restart() <= (FIsTypedOn ? 2 : 1) * TypingPause;
    if (!IsOfFieldBelow(*this, key))
        return false;
    FIsTypedOn |= isBlind;
    FAnswered = isBlind ? nullptr : AnswerOf({QEvent::KeyPress, key.key(), Qt::NoModifier, QChar(key.key())});
    FMayLead = FAnswered;
    if (FMayLead)
        FAnswer.start(TypingPause / 2);
    return isBlind || FMayLead;
}

/// Enter belongs to the text that was typed before it, and so does a second one while somebody types on. A key
/// with Ctrl was meant for the window below, and chooses no answer. Behind one it goes there.
bool TMessageDialog::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::ShortcutOverride && IsTypedBelow(*static_cast<QKeyEvent *>(event))) {
        event->accept();
        return true;
    }
    const auto endsAnswer = [this](const QKeyEvent &key) { // no word goes on so
        return FAnswer.isActive() &&
               (IsForBelow(*this, key.key(), key.modifiers()) || LeadsOn(key.key()) || IsPlainEnter(key) ||
                (IsCalled() && !FMayLead && !key.text().isEmpty() && key.text().front().isDigit()));
    };
    if (const auto *const key = static_cast<QKeyEvent *>(event);
        event->type() == QEvent::ShortcutOverride &&
        (endsAnswer(*key) || (UseOf(*key) != kuModifier && IsDeclined(*this, key->key(), key->modifiers())))) {
        setProperty(Signs::Passing, true); // the key itself follows, and waits for the window below
        QTimer::singleShot(0, this,
                           [this, isGiven = FAnswer.isActive()] { isGiven ? FAnswered->click() : done(mrNo); });
        FAnswer.stop();
        event->accept();
        return true;
    }
    if (const auto *const command = static_cast<QKeyEvent *>(event);
        event->type() == QEvent::KeyPress && command->modifiers() & Qt::ControlModifier) {
        if (UseOf(*command) != kuModifier) {
            setProperty(Signs::Missed, QDateTime::currentDateTime());
            EndValue();
        }
        if (command->key() == Qt::Key_N &&
            !property(Signs::Tells).toBool()) { // he is at his next paper, and has answered
            FIsTypedOn = true;
            FPause.start();
        }
        return true;
    }
    const int key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event)->key() : 0;
    const bool isNoAnswer = QList{Qt::Key_Up, Qt::Key_Down, Qt::Key_Home, Qt::Key_End}.contains(key); // side by side
    // On his paper, and to no other answer; and a blank is one only to what he has read.
    if (isNoAnswer || ((LeadsOn(key) || key == Qt::Key_Space) && FPause.elapsed() <= TypingPause)) {
        EndValue(key == Qt::Key_Space ? " " : "; ");
        FHoldsText = FIsTypedOn = true;
        FPause.start();
        return true;
    }
    const bool isEnter = key == Qt::Key_Return || key == Qt::Key_Enter;
    const auto isWithin = [this](int pauses) { return FPause.elapsed() <= pauses * TypingPause; };
    if (!(isEnter || key == Qt::Key_Space) || !((FHoldsText && isWithin(2)) || (FIsTypedOn && isWithin(1))))
        return TFormDialog::eventFilter(watched, event);
    FHoldsText = !isEnter;
    FPause.start();
    return true;
}

void TMessageDialog::EndValue(const char *by)
{
    if (!FTyped.isEmpty() && !FTyped.endsWith(u' ') && !FAnswer.isActive())
        FTyped += QLatin1String(by);
}

/// "Nie" has the same letter everywhere, also where Alt+N is meant for an offer.
QPushButton *TMessageDialog::AnswerOf(const QKeyEvent &letter) const
{
    const QKeySequence key(Qt::ALT | Qt::Key(letter.key()));
    for (QPushButton *const button : findChildren<QPushButton *>())
        if (!letter.modifiers() && !letter.text().isEmpty() &&
            (QKeySequence::mnemonic(button->text()) == key ||
             (letter.key() == Qt::Key_N && button->text() == QLatin1String(NoBeforeOffer))))
            return button;
    return nullptr;
}

/// A letter answers when no other follows: else it was the first one of a text. It may be the next key behind the
/// command that asks.
void TMessageDialog::keyPressEvent(QKeyEvent *event)
{
    if (UseOf(*event) == kuModifier)
        return TFormDialog::keyPressEvent(event);
    const bool isAlone = FPause.restart() > TypingPause;
    FAnswer.stop();
    FMayLead = false;
    FAnswered = isAlone || (IsCalled() && !FIsTypedOn) ? AnswerOf(*event) : nullptr;
    if (FAnswered)
        FAnswer.start(TypingPause / 2); // in a word the next letter comes sooner
    if (!event->text().isEmpty() && event->text().front().isPrint()) {
        if (!FHoldsText)
            EndValue();
        FTyped += event->text();
        FHoldsText = FIsTypedOn = true;
    }
    TFormDialog::keyPressEvent(event);
    event->accept(); // a key that confirms the window below answers no question
}

/// Whoever has just given a command types on for what it should have opened, also when this has led to a field.
void TMessageDialog::done(int result)
{
    TFormDialog::done(result);
    if (FAnswered || property(Signs::Remark).isValid())
        KnownQuestions() += FAsked;
    QStringList lost{property(Signs::Unseen).toString() + (FAnswered && !FMayLead ? FTyped.chopped(1) : FTyped)};
    const QDateTime missed = property(Signs::Missed).toDateTime();
    const bool hasMissed = missed.isValid() && missed.msecsTo(QDateTime::currentDateTime()) <= 2 * TypingPause;
    if (result != mrYes && (hasMissed || !lost.first().isEmpty()))
        lost.prepend(FSubject);
    if (const QString typed = lost.join(QLatin1String("; ")); typed.contains(QRegularExpression("\\w")))
        TellUnplaced(*this, QString(typed).remove(QRegularExpression("^(; )+|(; )+$")));
    QWidget *const below = QApplication::activeModalWidget();
    if (!below || !hasMissed)
        return;
    HoldTypingIn(*below);
    QTimer::singleShot(0, below, [below] { HoldTypingIn(*below); });
}

void ShowRemark(const QString &text, TMessageKind kind)
{
    if (text.isEmpty())
        return;
    TSaveScope::AfterEnd([=] {
        TMessageDialog remark(text, {}, kind);
        remark.setProperty(Signs::Remark, true);
        remark.Ask();
    });
}

QString ScreenMessageCaption()
{
    const QWidget *const window = QApplication::activeWindow();
    const QString caption = window && window->isVisible() ? window->windowTitle() : QString();
    return caption.isEmpty() ? QGuiApplication::applicationDisplayName() : caption;
}
