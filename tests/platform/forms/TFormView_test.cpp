#include <QAbstractButton>
#include <QGroupBox>
#include <QVariantList>
#include <QVariantMap>
#include <QtTest/QTest>

#include "platform/forms/TDBGridMT.h"
#include "platform/forms/TFormView.h"

#include "platform/data/EError.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "support/TTestUser.h"

namespace {

/// The card of a customer over a map of values, as a clerk fills it in.
class TFormView : public testing::Test
{
protected:
    void Show(const TFormElement &form)
    {
        View = std::make_unique<::TFormView>(form, nullptr, ValuesOf(Values));
        TTestUser::TurnTo(*View);
    }

    void Enter(const QString &field, const QString &text)
    {
        View->ControlOf(field)->setFocus();
        if (auto *const line = qobject_cast<QLineEdit *>(View->ControlOf(field)))
            line->selectAll();
        TTestUser::Type(*View, text);
        TTestUser::Key(*View, Qt::Key_Tab);
    }

    QVariantMap Values;
    std::unique_ptr<::TFormView> View;
    TTestUser User;
};

TEST_F(TFormView, TakesOverWhatIsTypedWhenTheFieldIsLeft)
{
    Values = {{"od", QDate(2026, 1, 31)}, {"kwota", QVariant::fromValue(TDecimal::FromUnits(100, 2))}};
    Show(Form{
        Field("symbol", "Symbol:").UpperCase(),
        Row{Field("od", "Od:").As(ekDate), Field("kwota", "Kwota:").As(ekNumber).Format("#,##0.00")},
    });

    Enter("symbol", "abc-1");
    Enter("od", "26.12.2026");
    Enter("kwota", "1 234,5");

    EXPECT_EQ(Values["symbol"], "ABC-1");
    EXPECT_EQ(Values["od"], QDate(2026, 12, 26));
    for (const char *const quick : {"271226", "27122026"}) {
        Enter("od", quick);
        EXPECT_EQ(Values["od"], QDate(2026, 12, 27)) << quick;
    }
    const QDate today = QDate::currentDate();
    Enter("od", today.toString("d.M."));
    EXPECT_EQ(Values["od"], today);
    EXPECT_EQ(Values["kwota"].value<TDecimal>(), TDecimal::FromUnits(12345, 1));
    EXPECT_EQ(static_cast<QLineEdit *>(View->ControlOf("kwota"))->text(), QString("1\u00a0234,50"));
}

TEST_F(TFormView, RefusesUnreadableTextAndKeepsIt)
{
    Values = {{"od", QDate(2026, 1, 31)}};
    Show(Form{Field("od", "Od:").As(ekDate), Field("nazwa", "Nazwa:").Required()});

    const QRect below = View->ControlOf("nazwa")->geometry();
    Enter("od", "31.02.2026");
    QCoreApplication::processEvents();
    EXPECT_EQ(View->ControlOf("nazwa")->geometry(), below) << "nothing makes room for the reason";
    EXPECT_TRUE(TTestUser::Sees(*View, "* Nazwa:"));

    EXPECT_TRUE(TTestUser::Sees(*View, "„31.02.2026” to nie jest data"));
    EXPECT_EQ(static_cast<QLineEdit *>(View->ControlOf("od"))->text(), "31.02.2026");
    EXPECT_EQ(Values["od"], QDate(2026, 1, 31));
    EXPECT_FALSE(View->TakeOver());
    EXPECT_TRUE(View->ControlOf("od")->hasFocus());
    EXPECT_EQ(static_cast<QLineEdit *>(View->ControlOf("od"))->selectedText(), "31.02.2026") << "to be typed over";
    TTestUser::Key(*View, Qt::Key_Escape);
    EXPECT_EQ(static_cast<QLineEdit *>(View->ControlOf("od"))->text(), "31.01.2026") << "given up";
    EXPECT_FALSE(TTestUser::Sees(*View, "to nie jest data"));

    Enter("od", "28.02.2026");
    EXPECT_FALSE(TTestUser::Sees(*View, "to nie jest data"));
    EXPECT_FALSE(View->TakeOver()) << "the name is missing";
    EXPECT_TRUE(View->ControlOf("nazwa")->hasFocus());
    Enter("nazwa", "  ");
    EXPECT_FALSE(View->TakeOver());
    Enter("nazwa", "Zakład Ślusarski");
    EXPECT_TRUE(View->TakeOver());
}

/// Towns as the dictionary has them.
void FillTowns(TClientDataSet &towns)
{
    const auto add = [&](TField *field, const char *name) {
        field->SetFieldName(name);
        field->SetDataSet(&towns);
    };
    add(new TIntegerField, "idn");
    add(new TStringField, "nazwa");
    add(new TStringField, "wojew");
    towns.CreateDataSet();
    const char *const rows[][2] = {
        {"Łódź", "łódzkie"},          {"Lublin", "lubelskie"},          {"Lubin", "dolnośląskie"},
        {"Zielona Góra", "lubuskie"}, {"Jelenia Góra", "dolnośląskie"}, {"Żory", "śląskie"}};
    for (int idn = 0; const auto &[name, province] : rows) {
        towns.Append();
        towns.SetFieldValues("idn;nazwa;wojew", QVariantList{++idn, name, province});
        towns.Post();
    }
}

/// The server takes its time, and the windows live on meanwhile.
struct TSlowTowns : TClientDataSet
{
    void OpenCursor() override
    {
        if (Meanwhile)
            Meanwhile();
        TClientDataSet::OpenCursor();
    }
    std::function<void()> Meanwhile;
};

TEST_F(TFormView, LivesOnWhileAListIsWaitedFor)
{
    TSlowTowns towns;
    FillTowns(towns);
    towns.Close();
    const TLookupList list{&towns, "idn", "nazwa"};
    Show(Form{Lookup("miasto", "Miasto:", list), Lookup("poczta", "Poczta:", list)});
    Values = {{"miasto", 1}, {"poczta", 2}};
    towns.Meanwhile = [this] { View->Refresh(); };
    View->Refresh();
    EXPECT_EQ(static_cast<QLineEdit *>(View->ControlOf("miasto"))->text(), "Łódź");
    EXPECT_EQ(static_cast<QLineEdit *>(View->ControlOf("poczta"))->text(), "Lublin");
}

TEST_F(TFormView, FindsRowsOfAListWhileTheyAreTyped)
{
    TClientDataSet towns;
    FillTowns(towns);
    Values = {{"miasto", 1}};
    Show(Form{Lookup("miasto", "Miasto:", {&towns, "idn", "nazwa;wojew"}), Field("kod", "Kod:")});
    auto *const line = static_cast<QLineEdit *>(View->ControlOf("miasto"));
    EXPECT_EQ(line->text(), "Łódź");

    const struct
    {
        const char *Typed, *Shown;
        int Kept;
    } table[] = {
        {"lubl", "Lublin", 2},           // the rest is written as one types
        {"lub", "Lublin", 2},            // the first that fits
        {"gora jel", "Jelenia Góra", 5}, // words in any order, without accents
        {"lubuskie", "Zielona Góra", 4}, // by any column
        {"ż", "Żory", 6},                // an accent is meant
    };
    for (const auto &[typed, shown, kept] : table) {
        Enter("miasto", typed);
        EXPECT_EQ(line->text(), shown) << typed;
        EXPECT_EQ(Values["miasto"].toInt(), kept) << typed;
    }
    line->setFocus();
    line->selectAll();
    TTestUser::Key(*View, Qt::Key_Delete);
    TTestUser::Key(*View, Qt::Key_Tab);
    EXPECT_EQ(line->text(), QString());
    EXPECT_FALSE(Values["miasto"].isValid());

    Values["miasto"] = 3;
    Enter("miasto", "Kraków");
    EXPECT_TRUE(TTestUser::Sees(*View, "„Kraków” nie ma na liście."));
    EXPECT_EQ(Values["miasto"], 3);

    for (const char *const typed : {"", "Ziel"}) { // with the list dropped down too
        line->setFocus();
        line->selectAll();
        TTestUser::Type(*View, typed);
        TTestUser::Key(*View, Qt::Key_Escape);
        EXPECT_EQ(line->text(), "Lubin");
        EXPECT_FALSE(View->IsTyping());
        EXPECT_FALSE(TTestUser::Sees(*View, "nie ma na liście"));
    }
}

TEST_F(TFormView, AChoiceTakesThePlaceOfATextThatWasRefused)
{
    TClientDataSet towns;
    FillTowns(towns);
    Values = {{"miasto", 1}};
    int chosen = 1; // given up
    TSoughtText sought;
    const auto choose = [&] {
        sought = SoughtText();
        Values["miasto"] = chosen;
    };
    Show(Form{Lookup("miasto", "Miasto:", {&towns, "idn", "nazwa;wojew"}).Choose(choose), Field("kod", "Kod:")});
    auto *const line = static_cast<QLineEdit *>(View->ControlOf("miasto"));
    Enter("miasto", "Kraków");
    line->setFocus();
    TTestUser::Key(*View, Qt::Key_F4, Qt::ShiftModifier);
    EXPECT_EQ(line->text(), "Kraków");
    EXPECT_TRUE(TTestUser::Sees(*View, "nie ma na liście"));
    EXPECT_TRUE(sought.IsRefused && sought.Text == "Kraków") << "its list begins with it";
    EXPECT_FALSE(SoughtText().IsRefused) << "a command's doesn't";

    chosen = 2;
    TTestUser::Key(*View, Qt::Key_F4, Qt::ShiftModifier);
    EXPECT_EQ(line->text(), "Lublin");
    EXPECT_FALSE(TTestUser::Sees(*View, "nie ma na liście"));
}

TEST_F(TFormView, ABeginningMeansTheOnlySymbolThatHasIt)
{
    TClientDataSet towns;
    FillTowns(towns);
    for (const char *const name : {"FL60x6", "L60x6"}) {
        towns.Append();
        towns.SetFieldValues("idn;nazwa", QVariantList{towns.RecordCount() + 10, name});
        towns.Post();
    }
    Show(Form{Lookup("miasto", "Miasto:", {&towns, "idn", "nazwa"}), Field("kod", "Kod:")});

    Enter("miasto", "L60");
    EXPECT_FALSE(TTestUser::Sees(*View, "pasuje do kilku pozycji"));
    EXPECT_EQ(towns.Lookup("idn", Values["miasto"], "nazwa"), "L60x6");
}

TEST_F(TFormView, TellsNamesakesOfAListApart)
{
    TClientDataSet towns;
    FillTowns(towns);
    towns.Append();
    towns.SetFieldValues("idn;nazwa;wojew", QVariantList{6, "Lubin", "zachodniopomorskie"});
    towns.Post();
    Values = {{"miasto", 1}};
    Show(Form{Lookup("miasto", "Miasto:", {&towns, "idn", "nazwa;wojew"}), Field("kod", "Kod:")});

    Enter("miasto", "Lubin");
    EXPECT_TRUE(TTestUser::Sees(*View, "pasuje do kilku pozycji"));
    EXPECT_EQ(Values["miasto"], 1);

    View->ControlOf("miasto")->setFocus();
    TTestUser::Key(*View, Qt::Key_F4);
    auto *const list = qobject_cast<QAbstractItemView *>(QApplication::activePopupWidget());
    ASSERT_TRUE(list);
    list->setCurrentIndex(list->model()->index(5, 0));
    TTestUser::Key(*View, Qt::Key_Return);
    EXPECT_EQ(Values["miasto"].toInt(), 6);

    Enter("miasto", "Lubin");
    EXPECT_EQ(Values["miasto"].toInt(), 6) << "typed anew, it stays the same town";
}

/// Who types a quantity one cell too early means none of them.
TEST_F(TFormView, AFigureWithinASymbolChoosesNoRow)
{
    TClientDataSet towns;
    FillTowns(towns);
    for (const auto &[key, name] :
         {std::pair(11, "PAL2"), {12, "Przelew 14 dni"}, {13, "KR0019"}, {14, "PL7811767696"}}) {
        towns.Append();
        towns.SetFieldValues("idn;nazwa", QVariantList{key, name});
        towns.Post();
    }
    Show(Form{Lookup("miasto", "Miasto:", {&towns, "idn", "nazwa;wojew"}), Field("kod", "Kod:")});
    for (const auto &[typed, kept] : {std::pair("2", 1), {"14", 12}, {"19", 13}, {"L2", 11}, {"7811767696", 14}}) {
        Values["miasto"] = 1;
        Enter("miasto", typed);
        EXPECT_EQ(Values["miasto"].toInt(), kept) << typed;
        EXPECT_EQ(TTestUser::Sees(*View, "„2” to tylko część „PAL2”"), kept == 1);
    }
}

/// "DE" is Germany, not "Demokratyczna Republika Konga".
TEST_F(TFormView, AWholeCodeMeansItsRow)
{
    TClientDataSet towns;
    FillTowns(towns);
    towns.Append();
    towns.SetFieldValues("idn;nazwa;wojew", QVariantList{6, "Lubuskie Wzgórza", "mazowieckie"});
    towns.Post();
    const TLookupList list{&towns, "idn", "nazwa;wojew"};
    Show(Form{Lookup("miasto", "Miasto:", list), Lookup("poczta", "Poczta:", list).AnyText(), Field("kod", "Kod:")});
    Enter("miasto", "lubuskie");
    EXPECT_EQ(Values["miasto"].toInt(), 4);
    Enter("poczta", "lublin");
    EXPECT_EQ(Values["poczta"].toInt(), 2) << "what the list has is stored by its key, also where any text may stand";
}

TEST_F(TFormView, AltWithALetterTakesWhatAnOpenListOffers)
{
    TClientDataSet towns;
    FillTowns(towns);
    Values = {{"miasto", 1}};
    Show(Form{Lookup("miasto", "&Miasto:", {&towns, "idn", "nazwa;wojew"}), Field("kod", "&Kod:")});
    View->ControlOf("miasto")->setFocus();
    static_cast<QLineEdit *>(View->ControlOf("miasto"))->selectAll();
    TTestUser::Type(*View, "lubi");
    TTestUser::Key(*View, Qt::Key_F4);
    ASSERT_TRUE(QApplication::activePopupWidget());
    TTestUser::Key(*View, Qt::Key_K, Qt::AltModifier);
    EXPECT_FALSE(QApplication::activePopupWidget());
    TTestUser::Type(*View, "59-300");
    EXPECT_TRUE(View->TakeOver());
    EXPECT_EQ(Values["miasto"].toInt(), 3);
    EXPECT_EQ(Values["kod"], "59-300");
}

TEST_F(TFormView, NoScrollBarLiesOverTheOnlyLineOfAList)
{
    TClientDataSet towns;
    FillTowns(towns);
    towns.Append();
    towns.SetFieldValues("idn;nazwa;wojew", QVariantList{6, "Ostrów Wielkopolski", "PL"});
    towns.Post();
    Show(Form{Lookup("miasto", "Miasto:", {&towns, "idn", "nazwa;wojew"}).Width(16)});
    View->ControlOf("miasto")->setFocus();
    TTestUser::Type(*View, "ostr");
    const auto *const list = qobject_cast<QAbstractItemView *>(QApplication::activePopupWidget());
    ASSERT_TRUE(list);
    ASSERT_EQ(list->model()->rowCount(), 1);
    EXPECT_FALSE(list->horizontalScrollBar()->isVisible());
}

TEST_F(TFormView, LettersKeepTheChoiceThatTheyNameAlready)
{
    Values = {{"rodzaj", 1}};
    const TChoices kinds{{1, "Telefon", {}},
                         {2, "E-mail", {}},
                         {3, "Telefon komórkowy", {}},
                         {4, "Teleks", {}},
                         {5, "Telefon służbowy", {}}};
    Show(Form{Field("rodzaj", "Rodzaj:").Choices(kinds)});
    View->ControlOf("rodzaj")->setFocus();
    const auto after = [&](const char *typed) {
        QTest::qWait(QApplication::keyboardInputInterval() + 50); // he looks up
        TTestUser::Type(*View, typed);
        return Values["rodzaj"].toInt();
    };
    EXPECT_EQ(after("tel"), 1);
    EXPECT_EQ(after("e"), 2);
    EXPECT_EQ(after("t"), 1) << "wherever he stands";
    EXPECT_EQ(after("t"), 3) << "the same letter again";
    EXPECT_EQ(after("telefon s"), 5) << "a blank is a letter like others";
    EXPECT_EQ(after("kom"), 3) << "from within a line";
    EXPECT_EQ(after("fax"), 3);
    TTestUser::Key(*View, Qt::Key_Down);
    TTestUser::Key(*View, Qt::Key_F10, Qt::ControlModifier);
    EXPECT_EQ(Values["rodzaj"].toInt(), 3);
    EXPECT_FALSE(View->TakeOver()) << "it is on none";
    EXPECT_EQ(after("serv"), 3);
    EXPECT_EQ(after("sł"), 5);
    EXPECT_TRUE(View->TakeOver());

    QWheelEvent wheel({}, {}, {}, {0, 120}, {}, {}, Qt::NoScrollPhase, false);
    QApplication::sendEvent(View->ControlOf("rodzaj"), &wheel);
    EXPECT_EQ(Values["rodzaj"].toInt(), 5) << "the page is scrolled";
}

TEST_F(TFormView, AShortTextIsNotMadeIntoARememberedOne)
{
    const auto remembered = [] { return QStringList{"Blacha ocynkowana 2 mm"}; };
    Show(Form{Field("opis", "Opis:").Remembers(remembered, [](const QString &, bool) {}), Field("kod", "Kod:")});
    Enter("opis", "Blacha");
    EXPECT_EQ(Values["opis"], "Blacha");
}

TEST_F(TFormView, ALongTextGoesOnWhereTheCursorStands)
{
    Values = {{"uwagi", "Malowanie\r\nRAL 7016"}};
    Show(Form{Field("uwagi", "Uwagi:").Lines(3), Field("kod", "Kod:")});
    View->ControlOf("uwagi")->setFocus();
    TTestUser::Key(*View, Qt::Key_End, Qt::ControlModifier);
    View->Refresh();
    TTestUser::Type(*View, ", mat");
    TTestUser::Key(*View, Qt::Key_Tab);
    EXPECT_EQ(Values["uwagi"], "Malowanie\nRAL 7016, mat");
}

TEST_F(TFormView, WhoHasAddedToATextAddsToTheNextOneToo)
{
    Values = {{"uwagi", "Klucz"}};
    Show(Form{Field("uwagi", "Uwagi:").Lines(3)});
    View->ControlOf("uwagi")->setFocus();
    TTestUser::Key(*View, Qt::Key_End);
    for (const QString text : {"Klucz", "Przetarg"}) {
        Values["uwagi"] = text;
        View->Refresh();
        TTestUser::Type(*View, ", w PDF");
        View->TakeCurrent();
        EXPECT_EQ(Values["uwagi"], text + ", w PDF");
    }
}

TEST_F(TFormView, WhoseFieldIsGoneGoesOnBehindItOrWithTheSameValue)
{
    bool isPiece = true;
    QString first, typed, last;
    const auto piece = [&] { return isPiece; };
    Show(Form{Input(first), Input(typed).Enabled(piece), Input(last), Field("ilosc", "Sztuk:").Visible(piece),
              Field("kod", "Kod:"), Field("ilosc", "Metrów:").Visible([&] { return !isPiece; })});
    const QList<QLineEdit *> lines = View->findChildren<QLineEdit *>();
    for (const auto &[left, next] : {std::pair(1, 2), {3, 5}}) {
        isPiece = true;
        View->Refresh();
        lines[left]->setFocus();
        isPiece = false;
        View->Refresh();
        EXPECT_EQ(lines.indexOf(View->focusWidget()), next);
    }
}

TEST_F(TFormView, EnterPressesTheButtonThatHasTheFocus)
{
    QStringList pressed;
    Show(Form{Field("ilosc", "Ilość:").Button("100%", [&] { pressed += "100%"; }),
              Button("Nalicz", [&] { pressed += "Nalicz"; })});
    View->EnterMovesOn = true;
    for (auto *const button : View->findChildren<QAbstractButton *>()) {
        button->setFocus();
        TTestUser::Key(*View, Qt::Key_Return);
    }
    EXPECT_EQ(pressed, QStringList({"100%", "Nalicz"}));
}

TEST_F(TFormView, EnterLeadsThroughAFormInsideAnother)
{
    int width = 1, height = 2;
    Show(Form{Field("symbol", "Symbol:"),
              Control(new ::TFormView(Form{Row{Input(width, "Szerokość:"), Input(height, "Wysokość:")}})),
              Field("kod", "Kod:")});
    View->EnterMovesOn = true;
    View->ControlOf("symbol")->setFocus();
    for (const char *const typed : {"S-1", "20", "30", "61-001"}) {
        TTestUser::Type(*View, typed);
        TTestUser::Key(*View, Qt::Key_Return);
    }
    EXPECT_EQ(width, 20);
    EXPECT_EQ(height, 30);
    EXPECT_EQ(Values["kod"], "61-001");
}

TEST_F(TFormView, ReadsDurationsAsPeopleWriteThem)
{
    Values = {{"czas", QVariant::fromValue(TDecimal::FromUnits(15, 1))}};
    Show(Form{Field("czas", "Czas:").Format("TH#Fmt1"), Field("kod", "Kod:")});
    auto *const line = static_cast<QLineEdit *>(View->ControlOf("czas"));
    EXPECT_EQ(line->text(), "1,5 h");
    Enter("czas", "2h 15m");
    EXPECT_EQ(Values["czas"].value<TDecimal>(), TDecimal::FromUnits(225, 2));
    Enter("czas", "chwila");
    EXPECT_TRUE(TTestUser::Sees(*View, "„chwila” to nie jest czas trwania"));
}

TEST_F(TFormView, ChangesTheDayOrTheTimeOfAMoment)
{
    Values = {{"dzien", QDateTime(QDate(2026, 12, 24), QTime(8, 30))}};
    Show(Form{Row{Field("dzien", "Dnia:").As(ekDate), Field("dzien", "o:").As(ekTime)}});
    const QList<QLineEdit *> lines = View->findChildren<QLineEdit *>();
    const auto enter = [&](int field, const char *text) {
        lines[field]->setFocus();
        lines[field]->selectAll();
        TTestUser::Type(*View, text);
        TTestUser::Key(*View, Qt::Key_Tab);
        return Values["dzien"].toDateTime().toString("yyyy-MM-dd HH:mm");
    };
    EXPECT_EQ(enter(0, "31.12.2026"), "2026-12-31 08:30");
    EXPECT_EQ(enter(1, "7"), "2026-12-31 07:00");
    EXPECT_EQ(enter(1, "2305"), "2026-12-31 23:05");

    lines[1]->setFocus();
    lines[1]->setCursorPosition(0);
    TTestUser::Key(*View, Qt::Key_Up);
    EXPECT_EQ(lines[1]->text(), "00:05");
    lines[1]->setCursorPosition(3);
    for (int i = 0; i < 6; ++i)
        TTestUser::Key(*View, Qt::Key_Down);
    EXPECT_EQ(lines[1]->text(), "00:59");
}

TEST_F(TFormView, ARefusedDayStaysWhenTheTimeBesideItIsTyped)
{
    TClientDataSet rows;
    auto *const moment = new TDateTimeField;
    moment->SetFieldName("dzien");
    moment->SetDataSet(&rows);
    rows.CreateDataSet();
    rows.Append();
    moment->SetValue(QDateTime(QDate(2026, 12, 24), QTime(8, 30)));
    TDataSource source(nullptr, &rows);
    ::TFormView view(Form{Row{Field("dzien", "Dnia:").As(ekDate), Field("dzien", "o:").As(ekTime)}}, nullptr,
                     ValuesOf(&source));
    TTestUser::TurnTo(view);
    const QList<QLineEdit *> lines = view.findChildren<QLineEdit *>();
    const auto enter = [&](int field, const char *text) {
        lines[field]->setFocus();
        lines[field]->selectAll();
        TTestUser::Type(view, text);
        TTestUser::Key(view, Qt::Key_Tab);
    };
    enter(0, "32.1");
    enter(1, "9:15");
    EXPECT_EQ(lines[0]->text(), "32.1");
    EXPECT_FALSE(view.TakeOver());
    enter(0, "31.1.2027");
    EXPECT_TRUE(view.TakeOver());
    EXPECT_EQ(moment->AsDateTime(), QDateTime(QDate(2027, 1, 31), QTime(9, 15)));
}

TEST_F(TFormView, ARefusalLeadsToWhereItWasTyped)
{
    TClientDataSet rows;
    auto *const amount = new TFMTBCDField;
    amount->SetFieldName("kwota");
    amount->SetDataSet(&rows);
    rows.CreateDataSet();
    rows.Append();
    amount->SetValue(-2);
    rows.Post();
    TDataSource source(nullptr, &rows);
    auto *const table = new TDBGridMT;
    table->SetOption(dgEditing, true);
    table->SetDataSource(&source);
    ::TFormView view(Form{Control(table), Field("kwota", "Kwota:")}, nullptr, ValuesOf(&source));
    TTestUser::TurnTo(view);
    for (QWidget *const place : {view.ControlOf("kwota"), static_cast<QWidget *>(table)}) {
        place->setFocus();
        view.LeadTo(EError("Kwota jest ujemna.", *amount));
        EXPECT_EQ(view.focusWidget(), place);
    }
}

TEST_F(TFormView, HidesARowWithAllItsFields)
{
    int from = 1, to = 2;
    const auto later = [&] { return from > 1; };
    Show(Form{Row{Input(from, "Od:"), Input(to, "Do:")}.Visible(later),
              Group("Dni", Input(to, "Razem:").Visible(later))});
    EXPECT_FALSE(TTestUser::Sees(*View, "Do:"));
    EXPECT_FALSE(View->findChild<QGroupBox *>()->isVisible()) << "a title without fields";
    from = 2;
    View->Refresh();
    EXPECT_TRUE(View->findChild<QGroupBox *>()->isVisible());
    EXPECT_TRUE(View->findChildren<QLineEdit *>().last()->isVisible());
}

TEST_F(TFormView, CtrlTabTurnsThePageFromAnyField)
{
    int way = 1, days = 14;
    Show(Form{Pages{Page{"Płatność", Input(way, "Sposób:").Choices({{1, "gotówka"}, {2, "przelew"}})},
                    Page{"Termin", Input(days, "Dni:")}}});
    View->findChild<QComboBox *>()->setFocus();
    TTestUser::Key(*View, Qt::Key_Tab, Qt::ControlModifier);
    EXPECT_TRUE(View->findChild<QLineEdit *>()->isVisible());
}

TEST_F(TFormView, FollowsItsConditionsAndRules)
{
    int way = 1, days = 14;
    bool split = false;
    Show(Form{
        Input(way, "Sposób:").Choices({{1, "gotówka"}, {2, "przelew"}}),
        Input(days, "Termin:").Enabled([&] { return way == 2; }).Check([](const QVariant &value) {
            if (value.toInt() > 90)
                throw EError("Najdłuższy termin to 90 dni.");
        }),
        Group("Podatki", Input(split, "Podzielona płatność")).Visible([&] { return days > 30; }),
    });
    auto *const term = View->findChild<QLineEdit *>();
    auto *const taxes = View->findChild<QGroupBox *>();
    EXPECT_FALSE(term->isEnabled());

    View->findChild<QComboBox *>()->setFocus();
    TTestUser::Key(*View, Qt::Key_Down);
    EXPECT_EQ(way, 2);
    EXPECT_TRUE(term->isEnabled());
    EXPECT_FALSE(taxes->isVisible());

    term->setFocus();
    term->selectAll();
    TTestUser::Type(*View, "120");
    TTestUser::Key(*View, Qt::Key_Tab);
    EXPECT_TRUE(TTestUser::Sees(*View, "Najdłuższy termin to 90 dni."));
    EXPECT_EQ(days, 14);
    term->setFocus();
    term->selectAll();
    TTestUser::Type(*View, "60");
    TTestUser::Key(*View, Qt::Key_Tab);
    EXPECT_EQ(days, 60);
    EXPECT_TRUE(taxes->isVisible());

    View->Restore();
    EXPECT_EQ(days, 14);
    EXPECT_EQ(way, 1);
}

TEST_F(TFormView, TodayIsOneKeyAwayInTheCalendar)
{
    Values = {{"od", QDate(2020, 2, 29)}};
    Show(Form{Field("od", "Od:").As(ekDate)});
    View->ControlOf("od")->setFocus();
    TTestUser::Key(*View, Qt::Key_F4);
    auto *const calendar = View->findChild<QMenu *>();
    ASSERT_TRUE(calendar);
    TTestUser::TakePicture(*calendar);
    TTestUser::Key(*calendar, Qt::Key_T);
    EXPECT_EQ(Values["od"], QDate::currentDate());
}

TEST_F(TFormView, KeepsTheSelectionWhenAnotherWindowComesInFrontAtOnce)
{
    Values = {{"nazwa", "Wzorzec 1"}};
    Show(Form{Field("nazwa", "Nazwa:")});
    auto *const line = static_cast<QLineEdit *>(View->ControlOf("nazwa"));
    line->setFocus();
    line->selectAll();
    QWidget waiting;
    TTestUser::TurnTo(waiting);
    for (QWidget *const window : {static_cast<QWidget *>(View.get()), &waiting})
        QApplication::setActiveWindow(window);
    QCoreApplication::processEvents();
    EXPECT_EQ(line->selectedText(), "Wzorzec 1");
}

} // namespace
