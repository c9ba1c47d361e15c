#include "TECustomWDReport.h"

#include <QPageSize>

#include "TColumnList.h"
#include "framework/editors/FieldHistory.h"
#include "framework/props/JClasses.h"
#include "platform/reports/EReportError.h"
#include "platform/reports/ReportPrinting.h"

TECustomWDReport::TECustomWDReport(TColumnList &list, int sysId)
    : TEOkCancelDlg("Ustawienia dotyczące raportu"), FList(list), FStyles(new QListWidget), FSample(new QLabel)
{
    SetForm(Form{Pages{GeneralPage(sysId), SumsPage(), StylePage()}});
    ListStyles();
    connect(FStyles, &QListWidget::currentRowChanged, this, [this](int row) {
        if (row >= 0)
            ShowStyle();
    });
}

// ---- The page

/// Millimetres, typed as centimetres.
static TFormElement Length(double &value, const QString &caption, int least, int most)
{
    TFormElement field = Field({}, caption).As(ekNumber).Format("0.0#").Width(6).Required();
    field.P.Get = [&value] { return QVariant::fromValue(TDecimal::FromDouble(value / 10, 2)); };
    field.P.Set = [&value](const QVariant &typed) { value = typed.value<TDecimal>().ToDouble() * 10; };
    return field.Check([least, most](const QVariant &typed) {
        if (typed.value<TDecimal>() < TDecimal(least) || typed.value<TDecimal>() > TDecimal(most))
            throw EError(QString("Podaj od %1 do %2 cm.").arg(least).arg(most));
    });
}

using TPapers = QList<TPrinterAbilities::TPaper>;

static QSizeF Upright(QSizeF size)
{
    return size.width() > size.height() ? size.transposed() : size;
}

/// -1 when none has that size.
static int PlaceOf(QSizeF size, const TPapers &papers)
{
    const auto found = std::find_if(papers.begin(), papers.end(), [size](const auto &paper) {
        const QSizeF difference = Upright(paper.Size) - Upright(size);
        return std::abs(difference.width()) < 0.5 && std::abs(difference.height()) < 0.5;
    });
    return found == papers.end() ? -1 : int(found - papers.begin());
}

/// The usual ones, and what else the default printer takes.
static TPapers KnownPapers()
{
    TPapers papers;
    for (const auto id : {QPageSize::A3, QPageSize::A4, QPageSize::A5, QPageSize::Letter, QPageSize::Legal})
        papers += {QPageSize::key(id), QPageSize::size(id, QPageSize::Millimeter)};
    const TPrinter printer = ListPrinters().value(0);
    try {
        for (const auto &paper : printer.Ready ? PrinterAbilities(printer.Name).Papers : TPapers()) {
            if (PlaceOf(paper.Size, papers) < 0)
                papers += paper;
        }
    } catch (const EReportError &) { // it is gone; previews and files do without it
    }
    return papers;
}

/// Name, sides and orientation all speak of the one size: each follows the others.
TFormElement TECustomWDReport::PaperFields()
{
    const TPapers papers = KnownPapers();
    TChoices names{{-1, "Rozmiar własny", {}}};
    for (int place = 0; place < papers.size(); ++place)
        names += {place, papers[place].Name, {}};
    const auto isLandscape = [this] { return FList.Paper.width() > FList.Paper.height(); };

    TFormElement name = Field({}, "Papier:").Choices(names);
    name.P.Get = [this, papers] { return FOwnPaper ? -1 : PlaceOf(FList.Paper, papers); };
    name.P.Set = [this, papers, isLandscape](const QVariant &place) {
        FOwnPaper = place.toInt() < 0;
        if (FOwnPaper)
            return;
        const QSizeF size = Upright(papers[place.toInt()].Size);
        FList.Paper = isLandscape() ? size.transposed() : size;
    };
    TFormElement orientation = Field({}, "Orientacja:").Choices({{false, "Pionowa", {}}, {true, "Pozioma", {}}});
    orientation.P.Get = isLandscape;
    orientation.P.Set = [this, isLandscape](const QVariant &landscape) {
        if (landscape.toBool() != isLandscape())
            FList.Paper.transpose();
    };
    return Column{Row{name, orientation}, Row{Length(FList.Paper.rwidth(), "Szerokość (cm):", 2, 500),
                                              Length(FList.Paper.rheight(), "Wysokość (cm):", 2, 500)}};
}

TFormElement TECustomWDReport::GeneralPage(int sysId)
{
    constexpr int titles = 1001; // the part of a place's history that they are
    const auto margin = [](double &value, const QString &caption) { return Length(value, caption, 0, 50); };
    const TFormElement title = Input(FList.Title, "&Tytuł:").Wide().Width(50);
    return Page(" &1 Ustawienia ogólne ", sysId < 0 ? title : Remembered(title, sysId, titles), PaperFields(),
                Group("Marginesy (cm)", Row{margin(FList.TopMargin, "Górny:"), margin(FList.BottomMargin, "Dolny:"),
                                            margin(FList.LeftMargin, "Lewy:"), margin(FList.RightMargin, "Prawy:")}),
                Input(FList.WordWrapMemoType, "Długie teksty:")
                    .Choices({{wwmtNone, "nie zawijaj", {}},
                              {wwmtCell, "tylko pojedyncze celki", {}},
                              {wwmtRow, "całą linię (wiersz)", {}}}),
                Input(FList.WordWrapTitle, "Zawijaj nagłówki kolumn"),
                Input(FList.FitLastColumn, "Ostatnia kolumna do szerokości strony"),
                Input(FList.PrintDateStamp, "Drukować datę i czas?"),
                Input(FList.PrintPageNo, "Drukować numery stron?"));
}

TFormElement TECustomWDReport::SumsPage()
{
    const auto grouped = [this] { return FList.Group_Active; };
    const auto summed = [this] { return FList.HasSums(); };
    return Page(" &2 Numeracja, sumy i grupy ", Input(FList.ShowLP, "Drukuj liczbę porządkową"),
                Input(FList.LocalLP, "Liczba porządkowa naliczana lokalnie dla grupy").Enabled([this] {
                    return FList.ShowLP && FList.Group_Active;
                }),
                Input(FList.PrintNumericFieldAsSummary, "Drukować sumy wszystkich pól ?")
                    .Hint("Jeśli opcja nie jest zaznaczona, podsumowane zostaną kolumny zgodne z widokiem kartoteki."),
                Input(FList.SumAgg_Active, "Pokaż sumy narastające (narastające po każdej stronie)").Enabled(summed),
                Input(FList.SumFolio_Active, "Pokaż sumy \"folio\" (sumowanie dla każdej strony)").Enabled(summed),
                Input(FList.Group_Active, "Grupowanie aktywne"),
                Input(FList.Group_Field, "Grupuj według:").Choices(FList.GetGroupFieldCandidates()).Enabled(grouped),
                Input(FList.Group_ShowFooter, "Pokaż podsumowanie grupy").Enabled(grouped),
                Input(FList.Group_BreakPage, "Kolejną grupę rozpocznij na nowej stronie").Enabled(grouped),
                Input(FList.Group_ShowFieldInHeader, "Pokazuj wartość pola w nagłówku grupy").Enabled(grouped),
                Input(FList.Group_ShowFieldLabelInHeader, "Pokazuj etykietę pola w nagłówku grupy").Enabled(grouped));
}

// ---- Looks

TFormElement TECustomWDReport::StylePage()
{
    return Page(" &3 Style ",
                Row{Control(FStyles), Column{Button("&Edytuj wybrany styl", [this] { EditStyle(); }),
                                             Button("&Skopiuj styl jako...", [this] { CopyStyle(); }),
                                             Button("&Usuń styl", [this] { DeleteStyle(); }).Enabled([this] {
                                                 return FList.Styles.IsOwn(FList.StyleId);
                                             })}},
                Group("Przykład:", Control(FSample)));
}

void TECustomWDReport::ListStyles()
{
    const QSignalBlocker quiet(FStyles);
    FStyles->clear();
    FStyles->addItems(FList.Styles.Names());
    FStyles->setCurrentRow(int(qMax<qsizetype>(0, FList.Styles.Names().indexOf(FList.StyleId))));
    ShowStyle();
}

void TECustomWDReport::ShowStyle()
{
    FList.StyleId = FStyles->currentItem()->text();
    FSample->setPixmap(StyleSample(FList.Styles.Find(FList.StyleId), 1.4));
    View()->Refresh();
}

void TECustomWDReport::EditStyle()
{
    TReportStyles edited = FList.Styles.Find(FList.StyleId);
    if (!TEStylesWDReport(edited).Execute())
        return;
    FList.Styles.Put(edited);
    ShowStyle();
}

void TECustomWDReport::CopyStyle()
{
    QString name = FList.StyleId + " <Użytkownika>";
    if (!DBScreenApp->InputQuery("Nowy styl", "Podaj nową nazwe stylu", name) || name.trimmed().isEmpty())
        return;
    if (FList.Styles.Names().contains(name)) {
        DBScreenApp->ShowWarning(QString("Styl \"%1\" już istnieje.").arg(name));
        return;
    }
    TReportStyles copy = FList.Styles.Find(FList.StyleId);
    FList.StyleId = copy.Name = name;
    FList.Styles.Put(copy);
    ListStyles();
}

void TECustomWDReport::DeleteStyle()
{
    FList.Styles.Delete(FList.StyleId);
    ListStyles();
}
