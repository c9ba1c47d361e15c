#include "TPrintStyles.h"

#include <QColorDialog>
#include <QFontDialog>

#include "framework/props/Files.h"
#include "framework/props/JClasses.h"
#include "framework/props/TDProfile.h"
#include "framework/props/TStoredContainer.h"
#include "platform/reports/EReportError.h"
#include "platform/reports/TPreparedPages.h"
#include "platform/reports/TReport.h"

namespace {

/// Every look has the same six styles.
struct TStyleName
{
    const char *Name, *Caption;
};
constexpr TStyleName StyleNames[] = {
    {"Title", "Tytuł raportu"},    {"TitleInfo", "Nagłowek inf. w tytule"},
    {"Header", "Nagłówek tabeli"}, {"Body", "Dane raportu"},
    {"Summary", "Podsumowanie"},   {"PageFooter", "Stopka strony"},
};

TStoredContainer StoredStyles()
{
    return TStoredContainer(2111, "DBReport_Styles");
}

} // namespace

// ---- The sheet

TPrintStyles::TPrintStyles()
{
    const QString file = FindReportFile("DBReportStyles.xml", false, false);
    if (QFile::exists(file))
        FDelivered.LoadFromFile(file);
    else
        DBScreenApp->ShowHelpMessage("Brak pliku: " + file, file);
    FSheet = FDelivered;
    if (FSheet.Sets.isEmpty()) {
        TReportStyles plain{"Standardowy", {}};
        for (const TStyleName &style : StyleNames) {
            plain.Items += TReportStyle();
            plain.Items.last().Name = style.Name;
        }
        FSheet.Sets += plain;
    }
    if (!ProfileStore)
        return;
    TStoredContainer stored = StoredStyles();
    ProfileStore->LoadStored(stored);
    if (stored.GetPropsText().isEmpty())
        return;
    TReportStyleSheet own;
    try {
        own.LoadFromText(stored.GetPropsText());
    } catch (const EReportError &error) {
        qWarning().noquote() << error.Message(); // lists are printed with the looks that are left
    }
    for (const TReportStyles &styles : std::as_const(own.Sets))
        Put(styles);
}

const TReportStyles &TPrintStyles::Find(const QString &name) const
{
    for (const TReportStyles &styles : FSheet.Sets) {
        if (styles.Name == name)
            return styles;
    }
    return FSheet.Sets.constFirst();
}

QStringList TPrintStyles::Names() const
{
    QStringList names;
    for (const TReportStyles &styles : FSheet.Sets)
        names += styles.Name;
    return names;
}

bool TPrintStyles::IsOwn(const QString &name) const
{
    return std::none_of(FDelivered.Sets.begin(), FDelivered.Sets.end(),
                        [&](const TReportStyles &styles) { return styles.Name == name; });
}

void TPrintStyles::Put(const TReportStyles &styles)
{
    if (TReportStyles *const known = FSheet.Find(styles.Name))
        *known = styles;
    else
        FSheet.Sets += styles;
}

void TPrintStyles::Delete(const QString &name)
{
    FSheet.Sets.removeIf([&](const TReportStyles &styles) { return styles.Name == name; });
}

/// Looks that nobody touched stay the program's: a later version may bring better ones.
void TPrintStyles::Save() const
{
    if (!ProfileStore)
        return;
    const auto text = [](const TReportStyles &styles) {
        TReportStyleSheet sheet;
        sheet.Sets += styles;
        return sheet.ToText();
    };
    QStringList delivered;
    for (const TReportStyles &styles : FDelivered.Sets)
        delivered += text(styles);
    TReportStyleSheet own;
    for (const TReportStyles &styles : FSheet.Sets) {
        if (!delivered.contains(text(styles)))
            own.Sets += styles;
    }
    TStoredContainer stored = StoredStyles();
    ProfileStore->LoadStored(stored);
    const QString now = own.Sets.isEmpty() ? QString() : own.ToText();
    if (now == stored.GetPropsText())
        return;
    stored.SetPropsText(now);
    ProfileStore->SaveStored(stored);
}

// ---- A sample

QPixmap StyleSample(const TReportStyles &styles, double scale)
{
    static const struct
    {
        const char *Style, *Texts[3]; // one text alone takes the whole width
    } rows[] = {{"Title", {"Miasta"}},
                {"TitleInfo", {"Województwo pomorskie"}},
                {"Header", {"Miasto", "Współ.", "Opis"}},
                {"Body", {"Sopot", "304,21", "Turystyka"}},
                {"Body", {"Tczew", "4,86", "Stref.ekonom."}},
                {"Summary", {"", "67304,21", ""}},
                {"PageFooter", {"Strona 1 z 1"}}};
    constexpr double widths[] = {24 * ReportMm, 20 * ReportMm, 30 * ReportMm};
    TReport report;
    report.Styles = styles;
    auto *const page = new TReportPage(&report);
    page->LeftMargin = page->TopMargin = page->RightMargin = page->BottomMargin = 2;
    page->PaperWidth = 78;
    auto *const band = new TReportBand(TReportBand::Data, page);
    for (const auto &row : rows) {
        const TReportStyle *const style = styles.Find(row.Style);
        const double height = (style ? style->FontSize : 8) * 2;
        double left = 0;
        const bool alone = !row.Texts[1];
        for (int column = 0; column < (alone ? 1 : 3); ++column) {
            auto *const cell = new TMemoView(band);
            cell->SetBounds(left, band->Height, alone ? 74 * ReportMm : widths[column], height);
            cell->Text = QString::fromUtf8(row.Texts[column]);
            cell->SetStyle(row.Style);
            cell->Look.HAlign = column == 1 ? TTextLook::Right : TTextLook::Left;
            cell->Look.VAlign = TTextLook::Middle;
            left += widths[column];
        }
        band->Height += height;
    }
    page->PaperHeight = band->Height / ReportMm + 5;
    report.Prepare();
    return QPixmap::fromImage(report.Pages()->ToImage(0, 96 * scale));
}

// ---- One look

TEStylesWDReport::TEStylesWDReport(TReportStyles &styles)
    : TEOkCancelDlg("Sekcje wydruku raportu"), FStyles(styles), FSample(new QLabel)
{
    TChoices items;
    for (int index = 0; index < styles.Items.size(); ++index) {
        const auto known = std::find_if(std::begin(StyleNames), std::end(StyleNames), [&](const TStyleName &style) {
            return styles.Items[index].Name == QLatin1String(style.Name);
        });
        items +=
            {index, known == std::end(StyleNames) ? styles.Items[index].Name : QString::fromUtf8(known->Caption), {}};
    }
    const auto changed = [this] { ShowSample(); };
    SetForm(Form{
        Row{
            Input(FItem).As(ekList).Lines(6).Choices(items).OnChange([this] { View()->Refresh(); }),
            Column{
                Text([this] { return QString("%1, %2 pkt").arg(Item().FontName).arg(Item().FontSize); }),
                Button("&Czcionki ...", [this] { ChooseFont(); }),
                Button("Kolor &liter ...", [this] { ChooseColour(Item().TextColor); }),
                Button("Kolor &tła ...", [this] { ChooseColour(Item().Color); }),
            },
            Group("Ramka", Frame(TReportLook::Top, "Góra").OnChange(changed),
                  Frame(TReportLook::Bottom, "Dół").OnChange(changed),
                  Frame(TReportLook::Left, "Lewa").OnChange(changed),
                  Frame(TReportLook::Right, "Prawa").OnChange(changed)),
        },
        Group("Przykład:", Control(FSample)),
    });
    ShowSample();
}

TFormElement TEStylesWDReport::Frame(TReportLook::TFrameSide side, const QString &caption)
{
    TFormElement field = Field({}, caption).As(ekCheck);
    field.P.Get = [this, side] { return Item().Frame.testFlag(side); };
    field.P.Set = [this, side](const QVariant &on) { Item().Frame.setFlag(side, on.toBool()); };
    return field;
}

void TEStylesWDReport::ChooseFont()
{
    bool chosen = false;
    const QFont font = QFontDialog::getFont(&chosen, Item().Font(), this, "Czcionki ...");
    if (!chosen)
        return;
    Item().SetFont(font);
    ShowSample();
}

void TEStylesWDReport::ChooseColour(QColor &colour)
{
    const QColor chosen = QColorDialog::getColor(colour.isValid() ? colour : Qt::white, this, "Kolory ...");
    if (!chosen.isValid())
        return;
    colour = chosen;
    ShowSample();
}

void TEStylesWDReport::ShowSample()
{
    FSample->setPixmap(StyleSample(FStyles, 1.4));
    View()->Refresh();
}
