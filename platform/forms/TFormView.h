#pragma once

#include <QHash>
#include <QTimer>
#include <QWidget>

#include <memory>

#include "TFieldNote.h"
#include "TFormLayout.h"
#include "TFormValue.h"

class EError;
class QAbstractButton;
class QTabWidget;
class QToolButton;

/// Either of the two keys, without Ctrl, Shift or Alt.
bool IsPlainEnter(const QKeyEvent &key);
/// What a key does: it types a character. Shift and its like, which only lead to one, are neither that nor another key.
enum TKeyUse { kuText, kuModifier, kuOther };
TKeyUse UseOf(const QKeyEvent &key);
/// Shift and its like, and locks
bool IsModifier(int key);
bool ChangesText(const QKeyEvent &key);
/// Whether Enter leads from there to the next field. It does the same in all forms of a window.
bool EnterLeadsOn(const QWidget *widget);
/// What is typed into the control then takes the place of its text.
void SelectText(QWidget *control);

/// What somebody is typing in a field or a cell is taken over as if he had left it: a command works with what is seen.
/// What is refused stays there, with the reason beside it.
void TakeWhatIsTyped();
/// What stands in the field whose "..." has just opened a list: that begins with it. Nothing for a list that a command
/// has opened.
struct TSoughtText
{
    QString Text;
    bool IsRefused = false; // the value is still another one
    QPointer<QWidget> Field;

    /// A row was taken, which may be what the field has held.
    void Chosen() const;
};
TSoughtText SoughtText();
/// Property of a table while a list is open for its cell: what was typed there.
inline constexpr char SoughtInCell[] = "soughtInCell";

/// What somebody types on in this window, believing to be elsewhere, goes nowhere until he points to a field.
void HoldTypingIn(const QWidget &window, bool meansOther = false);
/// He is in the middle of a value, and goes on with it.
bool IsWithinValue(const QWidget &window);
/// Alt with a letter that nothing there has taken. That of a field which can't be changed leads to it as a click does.
void PointByLetter(const QWidget &window, const QKeySequence &letter);

/// A description made into widgets. What the user types is taken over when he leaves the field; a text that is refused
/// stays where it is, with the reason beside it.
class TFormView : public QWidget
{
    Q_OBJECT
public:
    explicit TFormView(const TFormElement &form, QWidget *owner = nullptr, const TFormSource &source = {});
    ~TFormView() override;

    /// Takes over what was typed last and looks whether anything is missing, on every page. False when a field refuses:
    /// its page is in front then, and it has the focus. What is typed next mends it, unless the command goes on to
    /// another record.
    bool TakeOver(bool goesOn = false);
    /// Something was typed that is not taken over yet.
    bool IsTyping() const;
    /// Takes over what stands in the field that has the keyboard.
    void TakeCurrent();
    /// Shows the value again where a text is being typed; false when none is.
    bool GiveUpTyping();
    /// The step to another record has found none: what is typed next replaces nothing here, until another key is
    /// pressed.
    void StayInRecord();
    /// The same behind a key that should have led to another one: Enter doesn't lead on to its next field, either. An
    /// empty row is for what is typed next unless that is another record's.
    void StayBehindNext(bool alsoNew = false);
    /// Gives variables back the values they had when the form was made.
    void Restore();
    /// Shows all values anew, except what is being typed.
    void Refresh();
    /// The control of a named field; null when there is none.
    QWidget *ControlOf(const QString &name) const;
    /// Brings a field's page to the front and gives it the focus.
    void GoTo(const QString &name);
    void GoTo(QWidget *control);
    /// The same, as if somebody had pointed to it: what people come for in each record.
    void BeginWith(const QString &name);
    /// Another record has come: who turns to a page begins with its first field.
    void BeginPagesAnew();
    /// The next row or record has come, by a key: who fills in one after another begins each in the field where he has
    /// begun the last one, however far Enter has led him since. In one that he has typed in before he stands on what he
    /// has typed last there, unless he types something else now.
    void BeginAlike();
    /// He goes back to mend a record before. Whoever has typed only a part of this one comes back to the field where he
    /// is, or to the cell of a new row.
    void NoteLeft();
    /// Where he was when he left this record so; null when he has typed it through.
    const QWidget *LeftHere() const;
    std::function<QString()> Record; // names the one that the fields show; a row of their dataset unless it is set
    bool IsTypedAgain() const { return FIsAgain; }
    const QWidget *LastTyped() const;
    /// Names of the fields and tables in which he has typed in this record.
    QStringList TypedFields() const;
    /// The card has come on another page than the first one, and in the last card he has typed elsewhere
    /// (`Signs::TypedBefore`).
    bool IsPageUnclear(const QObject &place) const;
    /// The next record will, with this field or table.
    bool Begins(const QWidget *place) const { return FSeries.First.Field == place; }
    /// In a field, or in a column of a table; true for the first value of a record.
    bool NoteTyping(QWidget *place, const QString &column = {});
    /// Whoever points somewhere begins there, also in the next records; and so does who comes to another one otherwise.
    void BeginSeries() { FSeries = {}; }
    /// He types first where he was led in this record, or has only gone on from there.
    bool IsLed() const { return FSeries.IsLed; }
    /// Each record has got one value so far, all in the same place.
    bool TypesOne() const { return FSeries.Fields.size() == 1 && !FSeries.HasMore; }
    /// To what was refused, if it says that.
    void LeadTo(const EError &refusal);
    /// What somebody types after a save was refused mends something: not what he typed last, unless he has been led
    /// there or goes there himself.
    void HoldTyping(bool holds);
    /// What he types on goes nowhere, until he goes to a field in whatever way.
    void RefuseMore(const QString &why);
    /// The record was saved, and stays: a field that he points to now begins another series.
    void EndRecord() { FSeries.IsSaved = true; }
    /// He believes to be in another record: there the letters of its fields lead nowhere either until he looks.
    void HoldOther();
    /// Who points to a grey field stands there: what he types goes nowhere, and Enter leads on from that place.
    bool StandAt(const QObject &field);
    /// What is to be filled in comes first; false when there is no such thing.
    bool FocusFirst();
    /// Everything can be read and copied, nothing changed.
    void SetReadOnly(bool readOnly);
    /// Enter leads to the next field that can be filled in, and behind the last one of a page to the next page.
    bool EnterMovesOn = false;
    /// Ctrl+Up and Ctrl+Down lead to the next record of the window. Where none takes them, the next text is for none,
    /// either.
    bool HasNeighbours = false;
    /// One page is chosen instead of the others: Enter doesn't lead to these.
    bool PageIsChoice = false;

Q_SIGNALS:
    /// A value was taken over, or what was typed in its place was given up.
    void Changed();
    /// Enter was pressed in the last field.
    void Finished();

protected:
    void changeEvent(QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;
    bool focusNextPrevChild(bool next) override;

private:
    bool IsLetterOfLast(const QWidget &field);
    struct TEntry;

    QWidget *MakeField(const TElementProps &field, QWidget *owner);
    void AddSideButtons(TEntry &entry, QWidget *holder);
    void LetChoose(QToolButton *button, QWidget *control);
    void Connect(QAbstractButton *button, const std::function<void()> &action);
    void TurnTo(const TElementProps &pages, QTabWidget &tabs);
    bool FocusFirstOf(const QWidget &part);

    void Bind(TEntry &entry);
    /// Another value comes while somebody may be typing there, or only its conditions are another.
    void Show(TEntry &entry, bool comes = false);
    void ShowParts();
    bool GoBeside(const QObject &field, int step);
    QString NameOf(const QObject &place) const;
    /// He goes to a field himself, by a click or its letter.
    void TurnTo(QWidget &field);
    void Begin(TEntry &entry);
    bool Take(TEntry &entry);
    bool IsOffered(const QWidget *control) const;
    bool HasOnlyOne() const;
    QList<QWidget *> Stops() const;
    QWidget *TextBehind(QWidget &now) const;
    void MoveOn();
    void Refuse(TEntry &entry, const QString &reason);
    void Accept(TEntry &entry);

    TFormSource FSource;
    std::vector<std::unique_ptr<TEntry>> FEntries;
    TRefusal FRefusal; // before the fields, which it watches
    TFormLayout FLayout;
    QTimer FLater;
    struct TPlace
    {
        QPointer<QWidget> Field;
        QString Column; // of a table
        bool operator==(const TPlace &) const = default;
    };
    /// One record after another is typed, or row.
    struct TSeries
    {
        TPlace First;                         // where a new one is begun
        QList<TPlace> Fields;                 // in which he has typed, in any of them
        bool HasMore = false;                 // one of them got several values
        QHash<QString, QList<TPlace>> Places; // in which he has typed in each, the last one behind the others
        QString Record;                       // to which he has come
        QList<TPlace> Typed;                  // in it since then
        TPlace Begun;                         // where he was led in it
        bool IsLed = false;                   // there, and has turned to no other field since
        bool IsRound = false;                 // he goes once more through records in which he has typed before
        QSet<QString> Passed;                 // in which he has typed nothing, and has gone on
        TPlace Added;                         // behind others, for the first time: he may go back with it
        bool IsUnclear = false;               // whether others begin there, too
        TPlace Turned;                        // to which he has gone himself to begin the last one, passing over First
        bool IsSaved = false;                 // the record, and he has typed nothing since
        QPointer<const QWidget> Pointed;      // the field to which he has gone last, unless he has typed since
    } FSeries;
    std::pair<QString, TPlace> FLeft; // a record that he has typed in part, and where he goes on there
    bool FIsAgain = false, FGoesBack = false;
    bool FReadOnly = false;
};
