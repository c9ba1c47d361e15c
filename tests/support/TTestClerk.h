#pragma once

#include "documents/editors/E_Sprzedaz.h"
#include "documents/positions/E_OppoZmpo.h"
#include "framework/grids/TGridList.h"
#include "support/TTestCard.h"

/// Somebody who types documents.
namespace TTestClerk {

/// Does the work in the next window of that class that comes to the front; it has to close it.
template <class TWindow>
class Next
{
public:
    explicit Next(const std::function<void(TWindow &window)> &work)
    {
        FTimer.callOnTimeout([this, work] {
            auto *const window = qobject_cast<TWindow *>(QApplication::activeModalWidget());
            if (!window)
                return;
            FTimer.stop();
            TTestUser::TurnTo(*window);
            work(*window);
            WaitForPause(*window, Qt::FindDirectChildrenOnly);
            WaitForErrors();
            if (window->isVisible()) {
                TTestUser::TakePicture(*window);
                ADD_FAILURE() << "the window was left open";
                window->hide();
            }
        });
        FTimer.start(20);
    }
    ~Next() { EXPECT_FALSE(FTimer.isActive()) << "the window never came"; }

private:
    QTimer FTimer;
};

/// As it is typed, with "\n" for Enter.
inline void Keys(QWidget &window, const QString &text)
{
    for (const QChar letter : text) {
        letter == u'\n' ? TTestUser::Key(window, Qt::Key_Return) : TTestUser::Type(window, letter);
        if (letter == u'\n' && window.isVisible() && !window.isActiveWindow()) // a dialog has come and gone
            TTestUser::TurnTo(window);
    }
}

/// F12, the work, and back in the header.
inline void InPositions(TESprzedaz &header, const std::function<void(TEOppoZmpo &positions)> &work)
{
    const Next<TEOppoZmpo> positions(work);
    TTestUser::Key(header, Qt::Key_F12);
    TTestUser::TurnTo(header);
}

inline TGridList &GridOf(TEOppoZmpo &positions)
{
    return *positions.findChild<TCardTable *>()->GL();
}

/// Types into a field that proposes records, and takes the first.
inline void Pick(TEData &card, const QString &field, const QString &text)
{
    TTestCard::Enter(card, field, text);
    WaitForPause(card);
    Keys(card, "\n");
}

} // namespace TTestClerk
