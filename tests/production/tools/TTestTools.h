#pragma once

#include "../construction/TTestConstruction.h"
#include "framework/grids/TGridList.h"
#include "production/technology/FR_WizardRows.h"
#include "shell/places/SysIds.h"
#include "support/TTestCard.h"
#include "support/TTestMenu.h"
#include "support/TTestScreen.h"

/// A technologist in a main window of the construction or the technology.
class TTestTools : public TTestConstruction
{
protected:
    explicit TTestTools(const QString &login = "zcwik") : TTestConstruction(login) {}

    void Open(int place, const QString &order)
    {
        Main.emplace(AppCenter->Find(place)->NewWindow());
        Person.Expect([order](QDialog &list) {
            TTestUser::Type(list, order);
            TTestUser::Key(list, Qt::Key_Return);
        });
        TTestUser::TurnTo(*Main);
        TTestUser::Key(*Main, Qt::Key_F9);
    }

    void Command(const QString &submenu, const QString &caption) { ChooseFromDataMenu(*Main, {submenu, caption}); }

    /// The first list in sight.
    template <class TList = TFRWizardRows>
    static TList &ListOf(QWidget &window)
    {
        for (TFRGridView *const list : window.findChildren<TFRGridView *>())
            if (list->isVisible())
                return dynamic_cast<TList &>(*list);
        throw EError("No list is in sight.");
    }

    /// Goes down the list by the arrow key.
    static void GoTo(QWidget &window, const char *field, const QString &value)
    {
        TFRWizardRows &list = ListOf(window);
        list.GL()->setFocus();
        TTestUser::Key(window, Qt::Key_Home, Qt::ControlModifier);
        for (int row = 0; row < list.GetDataSet()->RecordCount() && list.Rows[field]->AsString() != value; ++row)
            TTestUser::Key(window, Qt::Key_Down);
        ASSERT_EQ(list.Rows[field]->AsString(), value);
    }

    static void Tick(QWidget &window, const char *field, const QString &value)
    {
        GoTo(window, field, value);
        TTestUser::Key(window, Qt::Key_Space);
    }

    /// Enter: to the next step, or the end.
    static void Next(QWidget &wizard)
    {
        TTestUser::TakePicture(wizard);
        EXPECT_EQ(TooLargeForSmallScreens(wizard).join('\n'), "");
        TTestUser::Key(wizard, Qt::Key_F10, Qt::ControlModifier);
    }

    static QString Answer(const TSqlText &sql) { return SqlWork->GetStringValue(sql); }

    std::optional<TTestMain> Main;
};
