#pragma once

#include <QTreeWidget>

#include "documents/editors/E_Sprzedaz.h"
#include "documents/positions/E_OppoZmpo.h"
#include "framework/grids/TGridList.h"
#include "support/TTestCard.h"

/// Somebody who types documents.
namespace TTestClerk {

template <class TWindow>
TWindow *InFront()
{
    return qobject_cast<TWindow *>(QApplication::activeModalWidget());
}
/// An editor of headers, whichever the company has.
template <>
inline TEData *InFront<TEData>()
{
    return InFront<TEPositions>() ? nullptr : qobject_cast<TEData *>(QApplication::activeModalWidget());
}

/// Does the work in the next window of that class that comes to the front; it has to close it.
template <class TWindow>
class Next
{
public:
    explicit Next(const std::function<void(TWindow &window)> &work)
    {
        FTimer.callOnTimeout([this, work] {
            auto *const window = InFront<TWindow>();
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

/// A new document begins with a wizard. In each of its steps she goes down to the line that begins so.
inline void ExpectWizard(TTestUser &person, const QStringList &lines)
{
    person.Expect([=](QDialog &wizard) {
        for (const QString &line : lines) {
            const auto *const list = qobject_cast<QTreeWidget *>(wizard.focusWidget());
            ASSERT_TRUE(list);
            TTestUser::Key(wizard, Qt::Key_Home);
            for (int left = list->topLevelItemCount(); left && !list->currentItem()->text(0).startsWith(line); --left)
                TTestUser::Key(wizard, Qt::Key_Down);
            TTestUser::Key(wizard, Qt::Key_Return);
        }
    });
}

/// F12, the work, and back in the header.
template <class TWindow = TEOppoZmpo>
void InPositions(TEData &header, const std::function<void(std::type_identity_t<TWindow> &positions)> &work)
{
    const Next<TWindow> positions(work);
    TTestUser::Key(header, Qt::Key_F12);
    TTestUser::TurnTo(header);
}

inline TGridList &GridOf(TEPositions &positions)
{
    const QList<TCardTable *> tables = positions.findChildren<TCardTable *>();
    return *(*std::ranges::find_if(tables, &QWidget::isVisible))->GL();
}

/// Types into a field that proposes records, and takes the first.
inline void Pick(TEData &card, const QString &field, const QString &text)
{
    TTestCard::Enter(card, field, text);
    WaitForPause(card);
    Keys(card, "\n");
}

} // namespace TTestClerk
