#include "framework/grids/TFRFilterLocaleDS.h"

#include <QtTest/QSignalSpy>

#include "framework/data/TestShells.h"
#include "framework/grids/TGridList.h"
#include "support/TTestUser.h"

namespace {

struct TFRFilterLocaleDS : TShellTest
{
};

TEST_F(TFRFilterLocaleDS, ShowsWhatItFoundWhileAPhraseIsTyped)
{
    TContractors contractors;
    contractors.Reopen();
    TDataSet &rows = *contractors.GetDataSet();
    const int all = rows.RecordCount();

    QWidget window;
    auto *const column = new QVBoxLayout(&window);
    auto *const phrase = new ::TFRFilterLocaleDS;
    phrase->SetCaption("&Podaj frazę (nazwa, NIP, symbol)");
    phrase->SetShell(&contractors, "Symbol;nazwa;nip");
    phrase->ShowResults("nazwa");
    column->addWidget(phrase);
    column->addStretch();
    window.resize(600, 300);
    TTestUser::TurnTo(window);
    phrase->FocusEdit();
    auto *const found = phrase->findChild<TGridList *>();
    EXPECT_FALSE(found->isVisible());

    QSignalSpy changed(phrase, &::TFRFilterLocaleDS::PhraseChanged);
    TTestUser::Type(window, "stal");
    EXPECT_TRUE(changed.wait());
    EXPECT_LT(rows.RecordCount(), all);
    EXPECT_TRUE(found->isVisible());
    EXPECT_TRUE(TTestUser::Sees(window, QString("Znaleziono %1").arg(rows.RecordCount())));
    const QVariant first = rows["nazwa"]->Value();
    TTestUser::Key(window, Qt::Key_Down);
    EXPECT_NE(rows["nazwa"]->Value(), first) << "the arrows move about among the rows found";
    TTestUser::TakePicture(window);

    TTestUser::Key(window, Qt::Key_Backspace, Qt::ControlModifier);
    EXPECT_EQ(rows.RecordCount(), all);
    EXPECT_FALSE(found->isVisible());
}

} // namespace
