#pragma once

#include "framework/data/SqlWork.h"
#include "framework/forms/TActionCore.h"
#include "support/TTestMain.h"
#include "support/TTestMasterdata.h"

/// Somebody in front of a list in the main window.
class TTestRegister : public TTestMasterdata
{
protected:
    using TTestMasterdata::TTestMasterdata;

    static QString Ask(const TSqlText &sql) { return SqlWork->GetStringValue(sql); }
    void Command(const QString &caption)
    {
        for (TActionCore *const action : Main.findChildren<TActionCore *>())
            if (action->text().remove(u'&') == caption) {
                action->Refresh();
                ASSERT_TRUE(action->isVisible() && action->isEnabled());
                return action->trigger();
            }
        ADD_FAILURE() << "no such command";
    }
    void Answer(const QString &seen, const QString &button)
    {
        Person.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, seen)) << qPrintable(seen);
            TTestUser::Press(dialog, button);
        });
    }

    TTestMain Main;
};
