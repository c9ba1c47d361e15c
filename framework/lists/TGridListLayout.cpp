#include "TGridListLayout.h"

#include <QColorDialog>
#include <QFontComboBox>
#include <QVariantList>

#include "framework/data/JDB.h"
#include "framework/data/TPersistLayout.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/grids/TGridList.h"
#include "framework/props/TSetting.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"

static const TSetting<int> TagColor("", "TagColor", 0);

void TGridListLayout::ApplyTo(TGridList &grid) const
{
    QFont font;
    if (!Font.isEmpty())
        font.fromString(Font);
    grid.setFont(font);
    QPalette palette;
    if (!Color.isEmpty())
        palette.setColor(QPalette::Base, QColor(Color));
    if (!FontColor.isEmpty())
        palette.setColor(QPalette::Text, QColor(FontColor));
    if (!ColorStatus1.isEmpty())
        palette.setColor(QPalette::PlaceholderText, QColor(ColorStatus1));
    grid.setPalette(palette);
    grid.SetOption(dgRowLines, HLines);
    grid.SetOption(dgColLines, VLines);
    grid.SetShowGraphics(ShowGraphics);
    grid.SetIndicators(grid.GetIndicators().setFlag(inOrdinal, ShowLP));
    grid.Search().SetSearchMode(TGridSearchMode(GridSearchMode));
}

void TGridListLayout::CopyTo(TPersistLayout &layout) const
{
    const auto stored = [](const QColor &colour) {
        return colour.isValid() ? std::max(1, colour.blue() << 16 | colour.green() << 8 | colour.red()) : 0;
    };
    layout.Visual_LineHorizontal = HLines;
    layout.Visual_LineVertical = VLines;
    layout.Visual_Color = stored(QColor(Color));
    layout.Visual_ColorTag = stored(QColor(ColorTag));
}

/// Settings and older layouts have 0xBBGGRR, or nothing.
static QString ColourName(int stored)
{
    return stored > 0 ? QColor(stored & 255, stored >> 8 & 255, stored >> 16 & 255).name() : QString();
}

std::optional<QColor> TGridListLayout::ColorOfTicked() const
{
    const QString chosen = ColorTag.isEmpty() ? ColourName(TagColor()) : ColorTag;
    return chosen.isEmpty() ? std::nullopt : std::optional(QColor(chosen));
}

void TGridListLayout::CopyFrom(const TPersistLayout &layout)
{
    HLines = layout.Visual_LineHorizontal;
    VLines = layout.Visual_LineVertical;
    Color = ColourName(layout.Visual_Color);
    ColorTag = ColourName(layout.Visual_ColorTag);
}

namespace {

/// Shows a colour and asks for another one.
class TColourButton : public QToolButton
{
public:
    TColourButton(const QString &caption, QString &colour, QPalette::ColorRole usual,
                  const std::function<void()> &changed)
        : FColour(colour), FUsual(usual), FChanged(changed)
    {
        setText(caption);
        setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
        auto *const menu = new QMenu(this);
        menu->addAction(QStringLiteral("Wybierz kolor..."), this, [this] {
            if (const QColor chosen = QColorDialog::getColor(Shown(), this); chosen.isValid())
                Take(chosen.name());
        });
        menu->addAction(QStringLiteral("Kolor systemu"), this, [this] { Take({}); });
        setMenu(menu);
        setPopupMode(InstantPopup);
        Show();
    }

private:
    QColor Shown() const { return FColour.isEmpty() ? palette().color(FUsual) : QColor(FColour); }
    void Take(const QString &colour)
    {
        FColour = colour;
        Show();
        FChanged();
    }
    void Show()
    {
        QPixmap picture(iconSize());
        picture.fill(Shown());
        QPainter(&picture).drawRect(0, 0, picture.width() - 1, picture.height() - 1);
        setIcon(picture);
    }

    QString &FColour;
    const QPalette::ColorRole FUsual;
    const std::function<void()> FChanged;
};

/// Some rows to look at.
class TSampleRows : public TClientDataSet
{
public:
    TSampleRows()
    {
        CreateDataSetField<TIntegerField>(this, QStringLiteral("ID"));
        CreateDataSetField<TStringField>(this, QStringLiteral("Nazwa"))->SetDisplayWidth(20);
        CreateDataSetField<TDateField>(this, QStringLiteral("Wykonano"));
        CreateDataSet();
        const QDate today = QDate::currentDate();
        for (const auto &[id, name, days] :
             {std::tuple(1, "Śruba M8", 18), {2, "Kątownik 40x40", 1}, {8, "Profil", 345}}) {
            Append();
            SetFieldValues(QStringLiteral("ID;Nazwa;Wykonano"),
                           QVariantList{id, QString::fromUtf8(name), today.addDays(-days)});
            Post();
        }
    }
};

} // namespace

static const char *const EditedProperties[] = {"Font",   "FontColor", "Color",        "ColorTag", "ColorStatus1",
                                               "HLines", "VLines",    "ShowGraphics", "ShowLP"};

bool EGridListLayoutExecute(TGridListLayout &layout)
{
    TGridListLayout edited;
    for (const char *const name : EditedProperties)
        edited.setProperty(name, layout.property(name));

    TSampleRows rows;
    TDataSource source;
    source.SetDataSet(&rows);
    auto *const sample = new TGridList;
    sample->SetDataSource(&source);
    sample->setFocusPolicy(Qt::NoFocus);
    sample->Model()->OnGetCellParams = [&edited](TCellParams &cell) {
        if (cell.Row == 1 && !edited.ColorTag.isEmpty())
            cell.Background = QColor(edited.ColorTag);
        if (cell.Row == 2 && !edited.ColorStatus1.isEmpty())
            cell.Color = QColor(edited.ColorStatus1);
    };
    const auto show = [&] { edited.ApplyTo(*sample); };

    QFont font = sample->font();
    if (!edited.Font.isEmpty())
        font.fromString(edited.Font);
    auto *const name = new QFontComboBox;
    name->setCurrentFont(font);
    int size = font.pointSize();
    const auto takeFont = [&] {
        font.setFamily(name->currentFont().family());
        font.setPointSize(size);
        edited.Font = font.toString();
        show();
    };
    QObject::connect(name, &QFontComboBox::currentFontChanged, sample, takeFont);
    const auto option = [&](bool &value, const char *caption) {
        return Input(value, QString::fromUtf8(caption)).OnChange(show);
    };
    const auto colour = [&](const char *caption, QString &value, QPalette::ColorRole usual) {
        return Control(new TColourButton(QString::fromUtf8(caption), value, usual, show));
    };
    TEOkCancelDlg dialog(
        QStringLiteral("Ustawienia wyglądu przeglądarki"),
        Form{Row{Group("Czcionka i kolory", Control(name, "&Czcionka:"),
                       Input(size, "&Rozmiar:").As(ekSpin).Range(6, 40).OnChange(takeFont),
                       colour("&Kolor czcionki", edited.FontColor, QPalette::Text),
                       colour("Kolor &tła", edited.Color, QPalette::Base),
                       colour("Kolor &zaznaczonych", edited.ColorTag, QPalette::Base),
                       colour("Kolor &statusu", edited.ColorStatus1, QPalette::PlaceholderText)),
                 Group("Linie i grafika", option(edited.VLines, "Linie &pionowe"),
                       option(edited.HLines, "Linie p&oziome"), option(edited.ShowGraphics, "Pokazuj &grafikę"),
                       option(edited.ShowLP, "Pokazuj &liczbę porządkową"))},
             Group("Przykład", Control(sample))});
    sample->setMinimumHeight(dialog.fontMetrics().height() * 8);
    show();
    if (!dialog.Execute())
        return false;
    for (const char *const property : EditedProperties)
        layout.setProperty(property, edited.property(property));
    return true;
}
