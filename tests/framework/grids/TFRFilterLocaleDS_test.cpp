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
    phrase->SetMainFieldName("nazwa");
    phrase->SetResultForm(::TFRFilterLocaleDS::rfGrid);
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

TEST_F(TFRFilterLocaleDS, InTheLookupListNothingCountsUntilItIsChosen)
{
    TContractors contractors;
    contractors.Reopen();
    TDataSet &rows = *contractors.GetDataSet();

    QWidget window;
    auto *const column = new QVBoxLayout(&window);
    auto *const phrase = new ::TFRFilterLocaleDS;
    phrase->SetCaption("&Podaj frazę (nazwa, NIP, symbol)");
    phrase->SetShell(&contractors, "nazwa;nip");
    phrase->SetMainFieldName("Symbol");
    phrase->SetDisplayedFields("nip;nie_ma");
    phrase->SetResultForm(::TFRFilterLocaleDS::rfLookup);
    column->addWidget(phrase);
    column->addStretch();
    window.resize(600, 300);
    TTestUser::TurnTo(window);
    phrase->FocusEdit();

    QSignalSpy changed(phrase, &::TFRFilterLocaleDS::PhraseChanged);
    TTestUser::Type(window, "stal");
    EXPECT_TRUE(changed.wait());
    const auto *const found = phrase->findChild<QListWidget *>();
    ASSERT_TRUE(found->isVisible());
    EXPECT_EQ(found->count(), rows.RecordCount() + 1);
    EXPECT_EQ(found->currentItem()->text(), " <żaden z poniższych>");
    EXPECT_FALSE(phrase->ChosenKey().isValid());

    TTestUser::Key(window, Qt::Key_Down);
    TTestUser::Key(window, Qt::Key_Down);
    EXPECT_EQ(rows.RecNo(), 2);
    EXPECT_EQ(phrase->ChosenKey(), rows["GUID"]->Value());
    EXPECT_EQ(found->currentItem()->text(),
              QString("%1 <%2: %3>")
                  .arg(rows["Symbol"]->AsString(), rows["nazwa"]->DisplayLabel(), rows["nazwa"]->AsString()));
    EXPECT_TRUE(TTestUser::Sees(window, rows["nip"]->DisplayText()));
    TTestUser::TakePicture(window);

    TTestUser::Key(window, Qt::Key_Backspace, Qt::ControlModifier);
    EXPECT_FALSE(phrase->ChosenKey().isValid());
    EXPECT_FALSE(found->isVisible());
}

} // namespace
