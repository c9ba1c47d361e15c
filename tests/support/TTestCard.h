#pragma once

#include <QtTest/QTest>

#include "framework/editors/TEData.h"
#include "platform/forms/TFormView.h"
#include "support/TTestMain.h"
#include "support/Waits.h"

/// Editors of records, opened and filled in by keyboard alone.
namespace TTestCard {

/// Does with the card what is to be done, as soon as what opens it has.
inline void With(const std::function<void()> &open, const std::function<void(TEData &card)> &work)
{
    bool opened = false;
    QTimer timer;
    QObject::connect(&timer, &QTimer::timeout, &timer, [&] {
        auto *const card = qobject_cast<TEData *>(QApplication::activeModalWidget());
        if (!card)
            return;
        timer.stop();
        opened = true;
        TTestUser::TurnTo(*card);
        work(*card);
        WaitForErrors();
        if (card->isVisible()) {
            TTestUser::TakePicture(*card);
            ADD_FAILURE() << "the card was left open";
            card->hide();
        }
    });
    timer.start(20);
    open();
    EXPECT_TRUE(opened);
}

/// The card that a key of the main window opens.
inline void With(QWidget &main, Qt::Key key, const std::function<void(TEData &card)> &work)
{
    With(
        [&] {
            TTestUser::TurnTo(main);
            TTestUser::Key(main, key, Qt::ControlModifier);
        },
        work);
}

inline void Enter(TEData &card, const QString &field, const QString &text)
{
    auto *const view = card.findChild<TFormView *>();
    view->GoTo(field);
    if (auto *const line = qobject_cast<QLineEdit *>(view->ControlOf(field)))
        line->selectAll();
    TTestUser::Type(card, text);
}

inline void Save(TEData &card)
{
    TTestUser::Key(card, Qt::Key_F10, Qt::ControlModifier);
}

/// What went nowhere before is told once.
inline void SaveBehindLost(TTestUser &person, TEData &card)
{
    person.Expect([](QDialog &message) {
        EXPECT_TRUE(TTestUser::Sees(message, "nie trafiło do żadnego pola"));
        TTestUser::Press(message, "OK");
    });
    Save(card);
    Save(card);
}

} // namespace TTestCard
