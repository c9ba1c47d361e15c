#include "ReportTemplate.h"

#include <QFile>
#include <QXmlStreamReader>

#include <functional>

#include "EReportError.h"
#include "ReportProperties.h"
#include "TReport.h"

namespace {

constexpr int DeepestBand = 30;

class TTemplateReader
{
public:
    TTemplateReader(const QByteArray &xml, const QString &folder, TReport &report)
        : FXml(xml), FFolder(folder), FReport(report)
    {
    }

    void Read()
    {
        try {
            if (!FXml.readNextStartElement() || FXml.name() != QLatin1String("Report"))
                throw EReportError(QStringLiteral("To nie jest szablon wydruku."));
            SetAttributes(&FReport);
            while (FXml.readNextStartElement())
                ReadPart();
            if (FXml.hasError())
                throw EReportError(FXml.errorString());
        } catch (const EReportError &error) {
            throw EReportError(
                QStringLiteral("Szablon wydruku, wiersz %1: %2").arg(FXml.lineNumber()).arg(error.Message()));
        }
    }

private:
    void ReadPart()
    {
        const QStringView element = FXml.name();
        if (element == QLatin1String("Page")) {
            auto *page = new TReportPage(&FReport);
            SetAttributes(page);
            ReadBands(page);
        } else if (element == QLatin1String("Style")) {
            ReadStyle();
        } else if (element == QLatin1String("Variable")) {
            TReportVariable variable;
            SetGadgetAttributes(TReportVariable::staticMetaObject, &variable);
            FReport.Variables += variable;
            FXml.skipCurrentElement();
        } else if (element == QLatin1String("Script")) {
            FReport.Script += FXml.readElementText();
        } else if (!Include([](TTemplateReader &part) { part.ReadPart(); })) {
            Unknown();
        }
    }

    /// What several templates have in common stands in a file of its own, as if it were written here.
    bool Include(const std::function<void(TTemplateReader &part)> &readElement)
    {
        if (FXml.name() != QLatin1String("Include"))
            return false;
        const QString name = FXml.attributes().value("File").toString();
        QFile file(FFolder + '/' + name);
        if (!file.exists()) // a company's own template, in a folder below the others
            file.setFileName(FFolder + "/../" + name);
        if (FFolder.isEmpty() || FIncluded > DeepestBand || name.contains(u'/') || !file.open(QIODevice::ReadOnly))
            throw EReportError(QStringLiteral("Nie można wczytać części szablonu %1.").arg(name));
        TTemplateReader part(file.readAll(), FFolder, FReport);
        part.FIncluded = FIncluded + 1;
        part.FDepth = FDepth;
        try {
            if (!part.FXml.readNextStartElement() || part.FXml.name() != QLatin1String("Part"))
                throw EReportError(QStringLiteral("To nie jest część szablonu."));
            while (part.FXml.readNextStartElement())
                readElement(part);
            if (part.FXml.hasError())
                throw EReportError(part.FXml.errorString());
        } catch (const EReportError &error) {
            throw EReportError(
                QStringLiteral("%1, wiersz %2: %3").arg(name).arg(part.FXml.lineNumber()).arg(error.Message()));
        }
        FXml.skipCurrentElement();
        return true;
    }

    /// A style that is named again replaces the earlier one: a template differs there from the part that it includes.
    void ReadStyle()
    {
        TReportStyle style;
        if (const TReportStyle *like = FReport.Styles.Find(FXml.attributes().value("Like").toString()))
            style = *like;
        else if (const TReportStyle *base = FReport.Styles.Find(QStringLiteral("Default")))
            style = *base;
        SetGadgetAttributes(TReportStyle::staticMetaObject, &style);
        if (TReportStyle *const known = FReport.Styles.Find(style.Name))
            *known = style;
        else
            FReport.Styles.Items += style;
        FXml.skipCurrentElement();
    }

    void ReadBands(QObject *parent)
    {
        while (FXml.readNextStartElement())
            ReadElementOfPage(parent);
    }

    void ReadElementOfPage(QObject *parent)
    {
        if (!ReadBand(parent) && !Include([=](TTemplateReader &part) { part.ReadElementOfPage(parent); }))
            Unknown();
    }

    bool ReadBand(QObject *parent)
    {
        bool known = false;
        const int kind =
            QMetaEnum::fromType<TReportBand::TKind>().keyToValue(FXml.name().toLatin1().constData(), &known);
        if (!known)
            return false;
        const QScopedValueRollback deeper(FDepth, FDepth + 1);
        if (FDepth > DeepestBand)
            throw EReportError(QStringLiteral("Wstęgi są zagnieżdżone zbyt głęboko."));
        auto *band = new TReportBand(TReportBand::TKind(kind), parent);
        SetAttributes(band);
        while (FXml.readNextStartElement())
            ReadElementOfBand(band);
        return true;
    }

    void ReadElementOfBand(TReportBand *band)
    {
        if (!ReadBand(band) && !Include([=](TTemplateReader &part) { part.ReadElementOfBand(band); }))
            ReadView(band);
    }

    void ReadView(TReportBand *band)
    {
        const QStringView element = FXml.name();
        if (element == QLatin1String("Memo"))
            ReadMemo(band);
        else if (element == QLatin1String("Line"))
            ReadSimple(new TLineView(band));
        else if (element == QLatin1String("Barcode"))
            ReadSimple(new TBarcodeView(band));
        else if (element == QLatin1String("Picture"))
            ReadPicture(band);
        else if (element == QLatin1String("Chart"))
            ReadChart(band);
        else if (element == QLatin1String("Subreport")) {
            auto *view = new TSubreportView(band);
            SetAttributes(view);
            ReadBands(view);
        } else {
            Unknown();
        }
    }

    void ReadSimple(TReportView *view)
    {
        SetAttributes(view);
        FXml.skipCurrentElement();
    }

    /// Lines of a text may be indented like the elements around it.
    static QString WithoutIndent(const QString &text)
    {
        QStringList lines = text.trimmed().split(u'\n');
        for (QString &line : lines)
            line = line.trimmed();
        return lines.join(u'\n');
    }

    void ReadMemo(TReportBand *band)
    {
        auto *memo = new TMemoView(band);
        if (const TReportStyle *base = FReport.Styles.Find(QStringLiteral("Default")))
            static_cast<TReportLook &>(memo->Look) = *base;
        if (const QString style = FXml.attributes().value("Style").toString(); !style.isEmpty())
            SetStyle(*memo, style);
        SetAttributes(memo);
        QString text;
        while (!FXml.atEnd() && FXml.readNext() != QXmlStreamReader::EndElement) {
            if (FXml.isCharacters())
                text += FXml.text();
            else if (FXml.isStartElement() && FXml.name() == QLatin1String("When"))
                ReadCondition(memo);
            else if (FXml.isStartElement())
                Unknown();
        }
        if (!text.trimmed().isEmpty())
            memo->Text = WithoutIndent(text);
    }

    /// Before the other attributes, which count on top of it.
    void SetStyle(TMemoView &memo, const QString &name)
    {
        if (!FReport.Styles.Find(name))
            throw EReportError(QStringLiteral("Nie ma stylu %1.").arg(name));
        memo.SetStyle(name);
    }

    void ReadCondition(TMemoView *memo)
    {
        auto *condition = new TLookCondition(memo);
        for (const QXmlStreamAttribute &attribute : FXml.attributes()) {
            const QString name = attribute.name().toString();
            if (SetReportProperty(condition, name, attribute.value().toString()))
                continue;
            const int index = TTextLook::staticMetaObject.indexOfProperty(name.toLatin1().constData());
            if (index < 0)
                UnknownAttribute(name);
            condition->Changes +=
                {name, ToPropertyType(TTextLook::staticMetaObject.property(index), attribute.value().toString())};
        }
        FXml.skipCurrentElement();
    }

    void ReadPicture(TReportBand *band)
    {
        auto *view = new TPictureView(band);
        SetAttributes(view);
        view->Content = QByteArray::fromBase64(FXml.readElementText().toLatin1());
    }

    void ReadChart(TReportBand *band)
    {
        auto *chart = new TChartView(band);
        SetAttributes(chart);
        while (FXml.readNextStartElement()) {
            if (FXml.name() != QLatin1String("Series"))
                Unknown();
            SetAttributes(new TChartSeries(chart));
            FXml.skipCurrentElement();
        }
    }

    void SetAttributes(QObject *object)
    {
        const bool memo = qobject_cast<TMemoView *>(object) != nullptr;
        for (const QXmlStreamAttribute &attribute : FXml.attributes())
            if (!(memo && attribute.name() == QLatin1String("Style")) &&
                !SetReportProperty(object, attribute.name().toString(), attribute.value().toString()))
                UnknownAttribute(attribute.name().toString());
    }

    void SetGadgetAttributes(const QMetaObject &type, void *gadget)
    {
        for (const QXmlStreamAttribute &attribute : FXml.attributes())
            if (!SetGadgetProperty(type, gadget, attribute.name().toString(), attribute.value().toString()) &&
                attribute.name() != QLatin1String("Like"))
                UnknownAttribute(attribute.name().toString());
    }

    [[noreturn]] void Unknown() const
    {
        throw EReportError(QStringLiteral("Element %1 nie może stać w tym miejscu.").arg(FXml.name()));
    }
    [[noreturn]] void UnknownAttribute(const QString &name) const
    {
        throw EReportError(QStringLiteral("Element %1 nie ma właściwości %2.").arg(FXml.name(), name));
    }

    QXmlStreamReader FXml;
    const QString FFolder;
    TReport &FReport;
    int FIncluded = 0;
    int FDepth = 0; // of the band being read
};

} // namespace

void ReadTemplate(const QByteArray &xml, const QString &folder, TReport &report)
{
    TTemplateReader(xml, folder, report).Read();
}
