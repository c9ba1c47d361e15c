#include "E_KeltUwagi.h"

#include <QPlainTextEdit>

#include "framework/data/IDBPlacesPersistant.h"
#include "framework/forms/TActionCore.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/forms/TextFiles.h"
#include "framework/props/JClasses.h"
#include "shell/places/SysIds.h"

namespace {

class TEKeltUwagi : public TEOkCancelDlg
{
public:
    TEKeltUwagi() : TEOkCancelDlg("Edycja uwag")
    {
        setObjectName("EKeltUwagi");
        for (QPlainTextEdit *const memo : {Memo1, Memo2})
            memo->setTabChangesFocus(true);
        Form notes{Group{"Uwagi   ", Control(Memo1)}};
        if (PositionsHaveSecondNote())
            notes.Children.push_back(Group{"Uwagi 2   ", Control(Memo2)});
        else
            Memo2->hide();
        SetForm(notes);
        Offer("F5", "Wpisz kontrahenta", [this] { InsertRecord(siKontrahent); });
        Offer("F6", "Wpisz towar z listy", [this] { InsertRecord(siTowary); });
        Offer("F7", "Wstaw datę i czas",
              [this] { Memo().insertPlainText(QDateTime::currentDateTime().toString("yyyy-MM-dd HH:mm:ss")); });
        Offer("F3", "Otwórz z pliku", [this] { Load(); });
        Offer("F4", "Zapisz do pliku", [this] { Save(); });
        new TActionCore(this, {.Caption = "Zamknij (OK)", .Key = "Ctrl+F10", .Execute = [this] { Accept(); }});
        new TActionCore(this, {.Caption = "Pomoc", .Key = "F1", .Execute = [] { OpenHelpWikiPage("HELP_Uwagi"); }});
    }

    QPlainTextEdit *const Memo1 = new QPlainTextEdit, *const Memo2 = new QPlainTextEdit(this);

private:
    static constexpr char Files[] = "Pliki tekstowe|*.TXT|Pliki formatu RTF|*.RTF|Wszystkie pliki|*.*";

    /// For the note that is being written: the button leaves the keyboard there.
    void Offer(const QString &key, const QString &caption, const std::function<void()> &action)
    {
        const auto isWriting = [this] { return focusWidget() == Memo1 || focusWidget() == Memo2; };
        auto *const command =
            new TActionCore(this, {.Caption = caption, .Key = key, .Execute = action, .Enabled = isWriting});
        AddSideButton(key + " " + caption, [command] { command->trigger(); })->setFocusPolicy(Qt::NoFocus);
    }

    QPlainTextEdit &Memo() const { return focusWidget() == Memo2 ? *Memo2 : *Memo1; }

    void InsertRecord(int place)
    {
        if (const auto chosen = TPlaces::Place(place)->ChooseRecord({}))
            Memo().insertPlainText((*chosen)["Symbol"]->AsString() + " - " + (*chosen)["Nazwa"]->AsString());
    }

    void Load()
    {
        if (!DBScreenApp->OpenFileDialog(FFileName, "txt", Files))
            return;
        Memo().setPlainText(ReadTextFile(FFileName));
        Memo().moveCursor(QTextCursor::End);
    }

    void Save()
    {
        if (DBScreenApp->SaveFileDialog(FFileName, "txt", Files))
            WriteTextFile(FFileName, Memo().toPlainText());
    }

    QString FFileName;
};

} // namespace

bool EditPositionNotes(QString &note, QString &secondNote)
{
    TEKeltUwagi dialog;
    dialog.Memo1->setPlainText(note);
    dialog.Memo2->setPlainText(secondNote);
    dialog.Memo1->moveCursor(QTextCursor::End);
    if (!dialog.Execute())
        return false;
    note = dialog.Memo1->toPlainText();
    secondNote = dialog.Memo2->toPlainText();
    return true;
}
