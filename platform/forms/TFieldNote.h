#pragma once

#include <QLabel>
#include <QPointer>
#include <QTimer>

/// Why a field refuses its text. It lies over the window beside the field, so that nothing has to make room for it,
/// keeps clear of where the user types, and is seen whenever its field is.
class TFieldNote : public QLabel
{
public:
    TFieldNote(QWidget *field, const QString &text);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    void Follow();

    QPointer<QWidget> FField;
};

/// On the main window, until somebody clicks there: what was typed where nothing has taken it.
void TellUnplaced(const QWidget &place, const QString &values);
/// The same for the next letter of what is typed there, once he has paused.
void TellLost(QWidget &place, const QString &letter);

/// Who looks at his paper types on where nothing takes it: behind the last row, or where a text was just refused. That
/// goes nowhere until he clicks, comes anew or presses another key. A refused text is to be mended, so there it is over
/// as soon as he stops to look: what he has begun to type takes its place then. Enter and Tab belong to the values that
/// he goes on with; behind such a value he is elsewhere on his paper, however long he stops.
class TRefusal
{
public:
    TRefusal();
    ~TRefusal();

    /// Why is told to whoever types on. Beside a refused text that stands already. Where something follows, the next
    /// Enter leads on to it, also from behind a value that went nowhere.
    void Begin(QWidget &place, const QString &why = {}, bool isFollowed = false);
    /// Behind a command that nobody has taken he believes to be elsewhere: as long as he types without a pause Enter
    /// and Tab lead to no other field either.
    void HoldAll(bool isElsewhere = false) { FHoldsAll = true, FTypes = FIsOther = isElsewhere; }
    void End();
    /// He points to another field, and goes on from there.
    void EndHold();
    /// With which that began, a whole value or its first letter.
    void Note(const QString &text, bool isFirst = false) { FBegun += text, FTypes = isFirst, FLast = this; }
    /// What he has typed last went nowhere, and he hasn't looked before the command that is being given now.
    static bool HasLost();
    /// The mouse is pressed somewhere, or released: he goes on from there.
    static void SeeMouse(const QWidget &target, QEvent::Type type);
    /// He has typed on behind what was refused.
    bool IsPassed() const { return FPlace && FWhy.isEmpty() && (FTypes || FIsElsewhere); }
    void Tell() const;
    /// Sees every event of that place; true for what goes nowhere.
    bool Stops(const QObject &place, QEvent &event);

private:
    void GiveBegun();
    bool TellBegun();

    QPointer<QWidget> FPlace;
    QPointer<const QObject> FRefused; // its text, and nobody has touched it since
    QString FWhy, FBegun;
    QTimer FTyping;      // runs out when he looks
    bool FTypes = false; // the Enter behind a value that went nowhere belongs to it
    bool FIsElsewhere = false, FIsFollowed = false, FLeaves = false, FHoldsAll = false, FMayBeSecret = false;
    static inline int FLostBy = -1;          // the last command that has, by its HandPresses
    static inline TRefusal *FLast = nullptr; // where something went nowhere
    bool FIsOther = false;                   // another record, whose fields have the same letters
};
