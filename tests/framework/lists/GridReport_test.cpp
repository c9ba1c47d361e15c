#include "framework/lists/GridReport.h"

#include "framework/forms/TDefaultDBScreenApplication.h"
#include "framework/grids/TGridList.h"
#include "framework/reports/IDBReportOwner.h"
#include "platform/data/TDataSource.h"
#include "platform/reports/ReportPages.h"
#include "support/TTestPost.h"
#include "support/TTestUser.h"

#include <platform/reports/TReportPreview.h>

namespace {

/// A list of goods with a sum below the amounts.
class GridReport : public testing::Test
{
protected:
    GridReport()
    {
        Grid.SetDataSource(&Source);
        Grid.OnAggregateField = [this](TField *column) { return column->FieldName() == "kwota" ? &Sum : nullptr; };
        Sum.SetExpression("SUM(kwota)");
    }

    /// What the preview shows, after the user has chosen how to print.
    QString Preview(const std::function<void(QDialog &settings)> &choose = {})
    {
        QString text;
        User.Expect([&](QDialog &dialog) {
            if (choose)
                choose(dialog);
            TTestUser::Press(dialog, "OK");
        });
        User.Expect([&](QDialog &dialog) {
            auto *const preview = dialog.findChild<TReportPreview *>();
            text = PageTexts(*preview->Pages()).join("\n--\n");
            EXPECT_EQ(preview->Pages()->Problems, QStringList());
            Paper = (preview->Pages()->PageSize(0) / ReportMm).toSize();
            dialog.reject();
        });
        PrintGrid(Grid, {.Name = "GridReport", .Caption = "Towary", .Filter = "Magazyn: główny", .Owner = Owner},
                  pkPreview);
        return text;
    }

    TDefaultDBScreenApplication Screen;
    TTestUser User;
    TRows Rows{{{"grupa", ftString}, {"nazwa", ftString}, {"kwota", ftFMTBcd}},
               {{"Farby", "Biała", Money("10.50")}, {"Blachy", "3 [mm]", Money("4")}, {"Farby", "Czarna", Money("2")}}};
    TDataSource Source{nullptr, &Rows};
    TAggregateField Sum;
    TGridList Grid;
    QSize Paper; // of the last preview, in millimetres
    IDBReportOwner *Owner = nullptr;
};

TEST_F(GridReport, PrintsWhatTheListShows)
{
    const QString text = Preview();
    EXPECT_TRUE(text.contains("Towary\nMagazyn: główny")) << text.toStdString();
    EXPECT_TRUE(text.contains("L.p.|grupa|nazwa|kwota\n1|Farby|Biała|10,5\n2|Blachy|3 [mm]|4\n3|Farby|Czarna|2"))
        << text.toStdString();
    EXPECT_TRUE(text.contains("Suma całkowita|16,5")) << text.toStdString();

    Grid.Model()->IsChecked = [](int row) { return row == 1; };
    const QString checked = Preview();
    EXPECT_TRUE(checked.contains("kwota\n1|Blachy|3 [mm]|4\nSuma strony|4\nSuma całkowita|4"));
    EXPECT_TRUE(checked.contains("Magazyn: główny\nTylko zaznaczone pozycje: 1 z 3")) << checked.toStdString();
}

/// A query whose columns nobody has described takes texts of any length.
TEST_F(GridReport, ColumnsAreAsWideAsTheirTextsAndThoseLeftOutAreNamed)
{
    for (const char *const column : {"grupa", "nazwa"})
        Rows[column]->SetDisplayWidth(255);
    EXPECT_TRUE(Preview().contains("L.p.|grupa|nazwa|kwota\n1|Farby|Biała|10,5"));
    Rows.Add({QString(60, 'M'), QString(60, 'M'), Money("1")});
    Rows["kwota"]->SetDisplayWidth(60);
    const QString text = Preview([](QDialog &settings) {
        for (int field = 0; field < 3; ++field)
            TTestUser::Key(settings, Qt::Key_Tab);
        TTestUser::Type(settings, "15");
        TTestUser::Key(settings, Qt::Key_Tab);
    });
    EXPECT_TRUE(text.contains("Nie mieszczą się na stronie: kwota")) << text.toStdString();
}

TEST_F(GridReport, ATreeIsPrintedAsATree)
{
    Rows.Last();
    Rows.Edit();
    Rows["grupa"]->SetValue("Biała");
    Rows.Post();
    Grid.Model()->SetTree("nazwa", "grupa");
    const QString text = Preview().replace(QChar::Nbsp, u' ');
    EXPECT_TRUE(text.contains("1|Farby|Biała|10,5\n2|   Biała|Czarna|2\n3|Blachy|3 [mm]|4")) << text.toStdString();
}

TEST_F(GridReport, EverySumSaysWhatItCovers)
{
    for (int row = 0; row < 70; ++row)
        Rows.Add({"Śruby", "M8", Money("1")});
    const QStringList pages = Preview().split("\n--\n");
    ASSERT_EQ(pages.size(), 2);
    EXPECT_TRUE(pages[0].contains(QRegularExpression(R"(Suma strony\|(.*)\nSuma narastająco\|\1\n)")))
        << pages[0].toStdString();
    EXPECT_TRUE(pages[1].contains("\nSuma całkowita|86,5")) << pages[1].toStdString();

    Grid.SetColumns({Field("kwota"), Field("nazwa")});
    EXPECT_TRUE(Preview().contains("\nSuma całkowita\n86,5")) << "no room beside the first column";
}

TEST_F(GridReport, PrintsTheSumThatTheListComputes)
{
    for (const auto &[expression, sum] : {std::pair("Sum(kwota * `kwota`)", "130,25"),
                                          {"SUM(kwota) / COUNT(*)", "5,5"},
                                          {"Max(kwota) - Min(kwota)", "8,5"}}) {
        Sum.SetExpression(expression);
        const QString text = Preview();
        EXPECT_TRUE(text.contains(QString("Suma strony|%1\nSuma całkowita|%1").arg(sum))) << text.toStdString();
    }
}

TEST_F(GridReport, PrintsOnPaperOfAnySize)
{
    Preview([](QDialog &settings) {
        const QComboBox *paper = nullptr;
        for (const QComboBox *const box : settings.findChildren<QComboBox *>())
            paper = box->findText("A4") >= 0 ? box : paper;
        ASSERT_TRUE(paper);
        EXPECT_EQ(paper->currentText(), "A4");
        for (int field = 0; field < 3; ++field)
            TTestUser::Key(settings, Qt::Key_Tab);
        for (const char *const side : {"24", "15,2"}) {
            TTestUser::Type(settings, side);
            TTestUser::Key(settings, Qt::Key_Tab);
        }
        EXPECT_EQ(paper->currentText(), "Rozmiar własny");
        TTestUser::TakePicture(settings);
    });
    EXPECT_EQ(Paper, QSize(240, 152));
}

TEST_F(GridReport, GroupsRowsAndLeavesTheListInItsOrder)
{
    const QString text = Preview([](QDialog &settings) {
        settings.findChild<QTabWidget *>()->setCurrentIndex(1);
        TTestUser::Press(settings, "Grupowanie aktywne");
        for (QComboBox *const box : settings.findChildren<QComboBox *>()) {
            if (const int group = box->findText("grupa"); group >= 0) {
                box->setCurrentIndex(group);
                Q_EMIT box->activated(group);
            }
        }
    });
    EXPECT_TRUE(text.contains("grupa: Blachy\n")) << text.toStdString();
    EXPECT_TRUE(text.contains("grupa: Farby\n")) << text.toStdString();
    EXPECT_TRUE(text.contains("Suma grupy Farby (2)|12,5\nSuma całkowita|16,5")) << text.toStdString();
    Rows.First();
    EXPECT_EQ(Rows["nazwa"]->AsString(), "Biała");
}

TEST_F(GridReport, TheWindowTakesPart)
{
    struct TWindow : IDBReportOwner
    {
        void SupplyReportValue(const QString &name, QVariant &value) override
        {
            if (name == "FilterMemo")
                value = value.toString() + ", stan z rana";
        }
        void FormatReportValue(const QString &field, const QVariant &, QString &text) override
        {
            text = field + ' ' + text + " zł";
        }
    } window;
    Owner = &window;
    const QString text = Preview();
    EXPECT_TRUE(text.contains("Magazyn: główny, stan z rana")) << text.toStdString();
    EXPECT_TRUE(text.contains("Suma całkowita|kwota 16,5 zł")) << text.toStdString();
}

TEST_F(GridReport, IsMailedAsOneFile)
{
    TTestPost post;
    User.Expect([](QDialog &settings) { TTestUser::Press(settings, "OK"); });
    PrintGrid(Grid, {"GridReport", "Towary / A"}, pkSendMail);
    ASSERT_EQ(post.Sent.size(), 1);
    EXPECT_TRUE(post.Sent[0].Attachments.size() == 1 && post.Sent[0].EditMessage);
    EXPECT_EQ(post.Sent[0].Subject, "Wysłanie dokumentu Towary / A");
}

TEST_F(GridReport, PeopleMakeLooksOfTheirOwn)
{
    User.Expect([&](QDialog &settings) {
        settings.findChild<QTabWidget *>()->setCurrentIndex(2);
        TTestUser::TakePicture(settings);
        User.Expect([](QDialog &name) { TTestUser::Press(name, "OK"); });
        TTestUser::Press(settings, "Skopiuj styl jako...");
        User.Expect([](QDialog &look) {
            TTestUser::Press(look, "Góra");
            TTestUser::Press(look, "OK");
        });
        TTestUser::Press(settings, "Edytuj wybrany styl");
        auto *const styles = settings.findChild<QListWidget *>();
        EXPECT_EQ(styles->currentItem()->text(), "Standardowy <Użytkownika>");
        TTestUser::Press(settings, "Usuń styl");
        EXPECT_EQ(styles->currentItem()->text(), "Standardowy");
        TTestUser::Press(settings, "Anuluj");
    });
    PrintGrid(Grid, {"GridReport", "Towary"}, pkPreview);
}

} // namespace
