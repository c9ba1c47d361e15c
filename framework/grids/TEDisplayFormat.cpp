#include "TEDisplayFormat.h"

#include <QVariantList>

#include "TGridList.h"
#include "framework/data/JDB.h"
#include "framework/props/Values.h"
#include "platform/data/Durations.h"
#include "platform/data/Formats.h"

// ---- What there is to choose from

static constexpr std::pair<const char *, const char *> Kinds[]{
    {"TEXT", "Ogólny tekstowy"},         {"FLOAT", "Liczbowy"},          {"INTEGER", "Liczby całkowite"},
    {"FINANCE", "Finansowy (księgowy)"}, {"PROCENT", "Procentowy"},      {"DATE", "Data"},
    {"DATETIME", "Data, czas"},          {"DURATION", "Czas - trwanie"},
};

static constexpr struct
{
    const char *Type;
    bool Custom; // to be changed by its user
    const char *Name, *DisplayFormat;
} Catalogue[]{
    {"TEXT", true, "Ogólny", ""},
    {"TEXT", false, "Formatowany", "Firma: %s"},
    {"FLOAT", true, "Ogólny", "##0.#"},
    {"FLOAT", false, "Liczby prec. 0", "##0"},
    {"FLOAT", false, "Liczby prec. 0,0", "##0.0#"},
    {"FLOAT", false, "Liczby prec. 0,00", "##0.00#"},
    {"FLOAT", false, "Liczby prec. 0,0000", "##0.0000#"},
    {"FLOAT", false, "Liczby (sep) 1 234,0", "#,##0.0#"},
    {"FLOAT", false, "Liczby (sep) 1 234,00", "#,##0.00#"},
    {"FLOAT", false, "Liczby (sep) 1 234,0000", "#,##0.0000#"},
    {"FLOAT", false, "Liczby (sep) 1 234,0 (-1 234,0) (brak)", "#,##0.0#;-#,##0.0#;\"brak\""},
    {"FLOAT", false, "Liczby (sep) 1 234,00 (-1 234,00) (brak)", "#,##0.00#;-#,##0.00#;\"brak\""},
    {"FLOAT", false, "Liczby (sep) 1 234,0000 (-1 234,0000) (brak)", "#,##0.0000#;-#,##0.0000#;\"brak\""},
    {"INTEGER", true, "Ogólny", "##0.#"},
    {"INTEGER", false, "Liczby 0", "#,##0"},
    {"FINANCE", true, "Ogólny", "#,##0.00"},
    {"FINANCE", false, "Księgowy (0  \"brak\")", "#,##0.00;-#,##0.00;\"<brak>\""},
    {"FINANCE", false, "Księgowy (0  -)", "#,##0.00;-#,##0.00;\"-\""},
    {"FINANCE", false, "Księgowy (0  pusty)", "#,##0.00;-#,##0.00;\"\""},
    {"PROCENT", true, "Ogólny", "#0\"%\""},
    {"PROCENT", false, "Z ułamkiem #0.00\"%\"", "#0.#\"%\""},
    {"PROCENT", false, "Część ułamkowa #0.00\"%\"", "#0.00\"%\""},
    {"PROCENT", false, "Część ułamkowa sep. #,##0.00\"%\"", "#,##0.00\"%\""},
    {"DATE", true, "Ogólny yyyy-mm-dd", "yyyy-mm-dd"},
    {"DATE", false, "dzień mies. rok dd-mm-yyyy", "dd-mm-yyyy"},
    {"DATE", false, "dzień mies. rok dd-mmm-yy", "dd-mmm-yy"},
    {"DATE", false, "dzień mies. rok dd-mm-yyyy", "dd-mm-yy"},
    {"DATE", false, "dzień mies. rok d mmmmm yyyy", "d mmmmm yyyy"},
    {"DATE", false, "dzień mies. rok d mmmmm yyyy", "ddd d mmmmm yyyy"},
    {"DATE", false, "tydzień roku", "w\"t.\" yyyy"},
    {"DATE", false, "tydzień roku pełny", "w\"tydz.\" yyyy\"r.\""},
    {"DATE", false, "dzień tygodnia", "e\"d\" w\"t.\" i"},
    {"DATE", false, "dzień roku", "f\"d\" i"},
    {"DATETIME", true, "Ogólny yyyy-mm-dd hh:nn", "yyyy-mm-dd hh:nn"},
    {"DATETIME", false, "dd-mm-yyyy hh:nn", "dd-mm-yyyy hh:nn"},
    {"DATETIME", false, "hh:nn", "hh:nn"},
    {"DATETIME", false, "hh:nn:ss", "hh:nn:ss"},
    {"DURATION", true, "Ogólny godzinny [TH]", "TH#d"},
    {"DURATION", true, "Ogólny minutowy [TM]", "TM#d"},
    {"DURATION", false, "24h/dzień z dniami", "TH#d#pd24"},
    {"DURATION", false, "8h/dzień z dniami", "TH#d#pd8\"brak\""},
    {"DURATION", false, "7dni/tyd. z dniami", "TH#w#d#pd24#pw7"},
    {"DURATION", false, "5dni/tyd. z dniami", "TH#w#d#pd8#pw5\"brak\""},
    {"DURATION", false, "#Fmt0 - domyślny format pełny", "#Fmt0"},
    {"DURATION", false, "#Fmt1 - format okrojony", "#Fmt1"},
    {"DURATION", false, "#Fmt2 - format z kropką np 2dni 3godz = 2.3", "#Fmt2"},
};

// ---- Examples

static QString DurationExample(const QString &format, const TDecimal &value)
{
    const QString plain = format.contains(u"TM") ? QStringLiteral("TM#Fmt0") : QStringLiteral("#Fmt0");
    return FormatDurationText(plain, value) + QStringLiteral(" - ") + FormatDurationText(format, value);
}

static QStringList ExamplesOf(const QString &type, const QString &format)
{
    const auto number = [&format](double value) { return FormatNumber(format, value); };
    const QDateTime now = QDateTime::currentDateTime();
    const QHash<QString, std::function<QStringList()>> examples{
        {"TEXT", [&] { return QStringList{FormatVariant(format, QStringLiteral("Brzezina Sp. z o.o."))}; }},
        {"FLOAT",
         [&] {
             return QStringList{number(87656.51), "ułamek " + number(0.3671), "0 jako " + number(0)};
         }},
        {"INTEGER",
         [&] {
             return QStringList{number(87656), number(21), "0 jako:   " + number(0)};
         }},
        {"FINANCE",
         [&] {
             return QStringList{number(87656.51), "ujemna:   " + number(-2345.1), "0 jako:   " + number(0)};
         }},
        {"PROCENT",
         [&] {
             return QStringList{number(96.51), number(87.3671), "0 jako:   " + number(0)};
         }},
        {"DATE",
         [&] {
             return QStringList{FormatDateTime(format, now.date().addDays(-134)),
                                FormatDateTime(format, now.date().addDays(7))};
         }},
        {"DATETIME",
         [&] {
             return QStringList{FormatDateTime(format, now.addDays(-134)), FormatDateTime(format, now.addDays(7))};
         }},
        {"DURATION",
         [&] {
             return QStringList{DurationExample(format, TDecimal::FromUnits(65, 1)),
                                DurationExample(format, format.indexOf(u"#w") > 0 ? 136 : 66),
                                "0 jako " + FormatDurationText(format, 0)};
         }},
    };
    return examples.value(type)();
}

// ---- The formats

TDisplayFormats::TDisplayFormats()
{
    for (const char *const name : {"Type", "Name", "DisplayFormat", "Prefix", "Suffix"})
        CreateDataSetField<TStringField>(this, name);
    for (const char *const name : {"Custom", "Separator"})
        AddDataSetField(new TField(ftBoolean), this, name, fkData, {}, {});
    CreateDataSetField<TIntegerField>(this, "Prec");
    CreateDataSetField<TStringField>(this, "Example", fkCalculated);
    SetLogChanges(false);
    CreateDataSet();
    for (const auto &[type, custom, name, format] : Catalogue) {
        Append();
        const QString kind = type;
        SetFieldValues("Type;Custom;Name;DisplayFormat;Prec;Separator;Suffix",
                       QVariantList{kind, custom, name, format, 2, kind == u"FINANCE", kind == u"PROCENT" ? "%" : ""});
        Post();
    }
    FieldByName("DisplayFormat")->OnSetText = [this](TField *field, const QString &text) {
        FWrittenByHand = true;
        field->SetValue(text);
    };
}

bool TDisplayFormats::IsComposed() const
{
    static const QStringList numbers{"FLOAT", "INTEGER", "FINANCE", "PROCENT"};
    return FieldByName("Custom")->AsBoolean() && numbers.contains(FieldByName("Type")->AsString());
}

QStringList TDisplayFormats::Examples() const
{
    return IsEmpty() ? QStringList()
                     : ExamplesOf(FieldByName("Type")->AsString(), FieldByName("DisplayFormat")->AsString());
}

/// The first part, that of positive numbers, is made anew; the others stay.
void TDisplayFormats::Compose()
{
    const auto quoted = [this](const char *field) {
        const QString text = FieldByName(field)->AsString();
        return text.isEmpty() ? text : u'"' + text + u'"';
    };
    const bool isWhole = FieldByName("Type")->AsString() == u"INTEGER";
    QStringList sections = FormatSections(FieldByName("DisplayFormat")->AsString());
    sections.resize(std::max<qsizetype>(sections.size(), 1));
    sections[0] =
        quoted("Prefix") +
        MakeNumberFormat(isWhole ? 0 : FieldByName("Prec")->AsInteger(), FieldByName("Separator")->AsBoolean()) +
        quoted("Suffix");
    FieldByName("DisplayFormat")->SetValue(sections.join(u';'));
}

void TDisplayFormats::DoBeforePost()
{
    if (!std::exchange(FWrittenByHand, false) && IsComposed())
        Compose();
    TClientDataSet::DoBeforePost();
}

void TDisplayFormats::DoOnCalcFields()
{
    FieldByName("Example")->SetValue(Examples().join(QStringLiteral(" / ")));
    TClientDataSet::DoOnCalcFields();
}

// ---- The dialog

static TGridList *NewList(TDataSource *rows, const std::vector<TFormElement> &columns, int characters)
{
    auto *const list = new TGridList;
    list->SetOption(dgTitles, columns.size() > 1);
    list->SetIndicators({});
    list->SetColumns(columns);
    list->SetDataSource(rows);
    list->SetAutoFitColWidths(true);
    list->setMinimumSize(list->fontMetrics().averageCharWidth() * characters, list->fontMetrics().lineSpacing() * 13);
    return list;
}

TEDisplayFormat::TEDisplayFormat()
    : TEOkCancelDlg(QStringLiteral("Edycja formatu danych")), FKindSource(nullptr, &FKinds),
      FFormatSource(nullptr, &FFormats)
{
    CreateDataSetField<TStringField>(&FKinds, "Type");
    CreateDataSetField<TStringField>(&FKinds, "Opis");
    FKinds.SetLogChanges(false);
    FKinds.CreateDataSet();
    for (const auto &[type, name] : Kinds) {
        FKinds.Append();
        FKinds.SetFieldValues("Type;Opis", QVariantList{type, name});
        FKinds.Post();
    }
    FKinds.First();
    ShowKind();
    connect(&FKinds, &TDataSet::AfterScroll, this, &TEDisplayFormat::ShowKind);

    auto *const kinds = NewList(&FKindSource, {Field("Opis")}, 22);
    auto *const formats =
        NewList(&FFormatSource, {Field("Name", "Pole").Width(34), Field("Example", "Przykład").Width(30)}, 64);
    const auto post = [this] { DataSetPostIfEditing(&FFormats); };
    const auto part = [this, post](TFormElement field) {
        return field.Visible([this] { return FFormats.IsComposed(); }).OnChange(post);
    };
    TChoices places;
    for (int count = 0; count <= 6; ++count)
        places += {count, FormatNumber(MakeNumberFormat(count, false), 0)};
    setObjectName(QStringLiteral("TEDisplayFormat"));
    SetForm(
        Form{
            Row{Column{Text("Rodzaj").Heading(), Control(kinds)}, Column{Text("Format").Heading(), Control(formats)}},
            Row{part(Field("Prec", "&Miejsca dziesiętne:").Choices(places)),
                part(Field("Separator", "&Użyj Separatora 1000 ( )").As(ekCheck))},
            Row{part(Field("Prefix", "Dodatkowy format przed:").Width(12)),
                part(Field("Suffix", "Dodatkowy format za:").Width(12))},
            Field("DisplayFormat", "Ustaw ręcznie format...").Wide().OnChange(post).Button("Zastosuj", post),
            Text([this] { return FFormats.Examples().join(u'\n'); }).Heading().Lines(3),
        },
        ValuesOf(&FFormatSource));
    View()->EnterMovesOn = false; // a format of the list is enough
    connect(&FFormats, &TDataSet::AfterScroll, View(), &TFormView::Refresh);
}

void TEDisplayFormat::ShowKind()
{
    FFormats.SetFilter(TSqlText("Type = ?", FKinds["Type"]->AsString()).ToString());
    FFormats.SetFiltered(true);
    FFormats.First();
}

bool EditDisplayFormat(QString &format)
{
    TEDisplayFormat dialog;
    if (!dialog.Execute())
        return false;
    format = dialog.DisplayFormat();
    return true;
}
