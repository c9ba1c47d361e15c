#include "C_KeyWords.h"

#include <QVariantList>

#include "D_SlownPierw.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/grids/TJDBTreeView.h"
#include "platform/data/EError.h"
#include "platform/data/TDataSource.h"
#include "shell/places/SysIds.h"

constexpr int LongestText = 255; // of the fields that hold them

namespace {

/// Dictionaries of words that are asked for before anybody has made them.
struct TKeyWordsKind
{
    const char *InKey, *Caption, *Category;
};
constexpr TKeyWordsKind Kinds[] = {
    {"KONTRAH", "Słowa kluczowe kontrahenta", "KONTRAHENT"},
    {"TOWAR", "Słowa kluczowe kart towarowych", "TOWARY"},
    {"", "", "SŁOWA KLUCZOWE"},
};

/// What the dictionary is called.
QString PrepareDictionary(const QString &dictionary, const QString &caption)
{
    const TSqlText name("SELECT Nazwa FROM slowniki_pierwotne_def WHERE GUID = ?", dictionary);
    if (const QString known = SqlWork->GetStringValue(name); !known.isEmpty())
        return known;
    const TKeyWordsKind &kind = *std::ranges::find_if(
        Kinds, [&](const TKeyWordsKind &one) { return dictionary.toUpper().contains(QLatin1String(one.InKey)); });
    const QString given = *kind.Caption       ? QString::fromUtf8(kind.Caption)
                          : caption.isEmpty() ? "Słowa kluczowe"
                                              : caption;
    SqlWork->ExecSQL(TSqlText("INSERT INTO slowniki_pierwotne_def (GUID, Nazwa, Kategorie) VALUES (?, ?, ?) "
                              "ON DUPLICATE KEY UPDATE GUID = slowniki_pierwotne_def.GUID",
                              dictionary, given, QString::fromUtf8(kind.Category)));
    return given;
}

QString TextOf(const QString &word, const QString &description)
{
    const bool says = !description.isEmpty() && description.compare(word, Qt::CaseInsensitive) != 0;
    return says ? description + " - " + word : word;
}

class TEKeyWords : public TEOkCancelDlg
{
public:
    TEKeyWords(const QString &dictionary, const QString &caption, const QString &keyWords);

    QString KeyWords() const;
    /// Words that were typed are offered from now on.
    void StoreNew() const;

protected:
    bool CanAccept() override;

private:
    void Read(const QString &keyWords);
    void Tick(const QString &word, const QString &description);
    void TickAll(bool on);
    void AddTyped();

    const QString FDictionary;
    TClientDataSet FWords;
    TDataSource FSource{nullptr, &FWords};
    QString FTyped;
    QMap<QString, QString> FNew; // with their descriptions
};

TEKeyWords::TEKeyWords(const QString &dictionary, const QString &caption, const QString &keyWords)
    : TEOkCancelDlg(PrepareDictionary(dictionary, caption)), FDictionary(dictionary)
{
    CreateDataSetField<TIntegerField>(&FWords, "Checked");
    CreateDataSetField<TStringField>(&FWords, "Value");
    CreateDataSetField<TStringField>(&FWords, "Text");
    CreateDataSetField<TStringField>(&FWords, "Above"); // the list is a tree without branches
    FWords.SetIndexFieldNames("Value");
    Read(keyWords);
    auto *const words = new TJDBTreeView;
    words->SetDataSource(&FSource);
    words->SetFields("Value", "Above", {Field("Text")});
    words->SetCheckField("Checked");
    words->setMinimumSize(fontMetrics().averageCharWidth() * 60, fontMetrics().height() * 16);
    connect(&FSource, &TDataSource::DataChange, this, [this] { View()->Refresh(); });
    SetForm(
        Form{Row{Input(FTyped, "&Słowa kluczowe").Wide().Hint("symbol = opis"),
                 Button("&Dodaj do listy", [this] { AddTyped(); })},
             Group("&Dostępne kategorie", Control(words)), Text([this] { return KeyWords(); }),
             Row{Button("Wyczyść", [this] { TickAll(false); }), Button("Ust. wszystkie", [this] { TickAll(true); })}});
    AddSideButton("&Wszystkie kategorie", [this] {
        if (EditKeyWords(FDictionary, windowTitle()))
            Read(KeyWords());
    });
}

/// The known words, and those of the record: they are ticked.
void TEKeyWords::Read(const QString &keyWords)
{
    const auto known = SqlWork->OpenClientDataSet(TSqlText(
        "SELECT Value, DisplayValue FROM slowniki_pierwotne WHERE Slownik_GUID = ? ORDER BY Value", FDictionary));
    FWords.Close();
    FWords.CreateDataSet();
    for (; !known->Eof(); known->Next()) {
        const QString word = known->FieldByName("Value")->AsString();
        FWords.Append();
        FWords.SetFieldValues("Checked;Value;Text",
                              QVariantList{0, word, TextOf(word, known->FieldByName("DisplayValue")->AsString())});
        FWords.Post();
    }
    for (const QString &word : keyWords.split(u';', Qt::SkipEmptyParts))
        Tick(word.trimmed(), {});
    FWords.First();
}

void TEKeyWords::Tick(const QString &word, const QString &description)
{
    if (FWords.Locate("Value", word)) {
        FWords.Edit();
    } else {
        FWords.Append();
        FWords.SetFieldValues("Value;Text", QVariantList{word, TextOf(word, description)});
    }
    FWords["Checked"]->SetValue(1);
    FWords.Post();
}

/// "symbol = opis"; without a symbol the whole text is one.
void TEKeyWords::AddTyped()
{
    const int sign = int(FTyped.indexOf(u'='));
    const QString word = (sign > 0 ? FTyped.left(sign) : FTyped).trimmed();
    if (word.contains(u';'))
        throw EError("Średnik oddziela słowa kluczowe i nie może być częścią żadnego z nich.");
    if (word.isEmpty())
        return;
    const QString description = sign > 0 ? FTyped.mid(sign + 1).trimmed() : QString();
    if (!FWords.Locate("Value", word))
        FNew[word] = description;
    Tick(word, description);
    FTyped.clear();
    View()->Refresh();
}

void TEKeyWords::TickAll(bool on)
{
    SetFieldValueAllRows(&FWords, "Checked", int(on));
}

QString TEKeyWords::KeyWords() const
{
    QStringList words;
    for (int row = 0; row < FWords.RecordCount(); ++row)
        if (FWords.ValueAt(row, FWords["Checked"]).toInt() == 1)
            words += FWords.ValueAt(row, FWords["Value"]).toString();
    return words.join(u';');
}

void TEKeyWords::StoreNew() const
{
    for (const auto &[word, description] : FNew.asKeyValueRange())
        SqlWork->ExecSQL({"INSERT INTO slowniki_pierwotne (Slownik_GUID, Value, DisplayValue) VALUES (?, ?, ?) "
                          "ON DUPLICATE KEY UPDATE Value = VALUES(Value)",
                          FDictionary, word, description.isEmpty() ? word : description});
}

bool TEKeyWords::CanAccept()
{
    DataSetPostIfEditing(&FWords);
    AddTyped(); // Enter behind a word adds it, too
    if (const qsizetype length = KeyWords().size(); length > LongestText)
        throw EError(QString("Wybrane słowa kluczowe zajmują razem %1 znaków, a mieści się ich %2. "
                             "Odznacz niektóre z nich.")
                         .arg(length)
                         .arg(LongestText));
    return true;
}

} // namespace

bool ChooseKeyWords(const QString &dictionary, const QString &caption, QString &keyWords)
{
    TEKeyWords dialog(dictionary, caption, keyWords);
    if (!dialog.Execute())
        return false;
    dialog.StoreNew();
    keyWords = dialog.KeyWords();
    return true;
}

bool EditKeyWords(const QString &dictionary, const QString &caption)
{
    PrepareDictionary(dictionary, caption);
    return TPlaces::Place(siSlownikiPierw)->ModifyItem(dictionary, omEdit);
}
