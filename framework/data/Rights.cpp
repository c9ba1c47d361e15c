#include "Rights.h"

#include "SqlWork.h"
#include "framework/props/IUser.h"

/// As an administrator gives it, and as people call it.
static QString NamesOf(const QString &place)
{
    try {
        const QString caption = SqlWork->GetStringValue({"SELECT opis FROM uprawnienia_dict WHERE miejsce = ?", place});
        return caption.isEmpty() ? place : place + QStringLiteral(": ") + caption;
    } catch (const EDatabaseError &) {
        return place; // whoever is refused hears of that
    }
}

void ShowPermissionMessage(int level, const QString &place)
{
    static const char *const endings[] = {
        "do przetwarzania tych danych.",   "do oglądania tych pozycji.",    "do tworzenia tych danych.",
        "do modyfikowania swoich danych.", "do modyfikowania tych danych.", "do usuwania tych danych.",
    };
    const QString detail =
        place.isEmpty() ? QString() : QStringLiteral("Miejsce uprawnienia:\n\"%1\"").arg(NamesOf(place));
    DBScreenApp->MessageBoxKind(QStringLiteral("Nie masz uprawnień ") + QString::fromUtf8(endings[level]), detail,
                                mkWarning);
}

bool IsUsersOwn(const QString &login)
{
    return login.isEmpty() || login == User->GetLogin();
}

bool HasRights(const QStringList &places)
{
    return std::all_of(places.begin(), places.end(),
                       [](const QString &place) { return !User || User->HasRight(place); });
}

bool CheckOperation(TRightOperation operation, int level, const QString &place)
{
    const int needed = operation == roNew ? rlCreate : operation == roDelete ? rlDelete : rlView;
    if (level >= needed)
        return true;
    ShowPermissionMessage(level <= rlNone ? rlView : needed, place);
    return false;
}

TRecordAccess CheckRecordOperation(TRightOperation operation, int level, const QString &place,
                                   const std::function<bool()> &isOwnRecord)
{
    if (!CheckOperation(operation == roDelete ? roOther : operation, level, place))
        return raRefused;
    if (operation != roEdit || level >= rlEdit)
        return raFull;
    if (level < rlEditOwn) {
        DBScreenApp->ShowInfo(QStringLiteral("Brak uprawnień do zmiany zapisów (%1) - możesz wyłącznie przeglądać "
                                             "wprowadzone wcześniej dane")
                                  .arg(NamesOf(place)));
        return raReadOnly;
    }
    if (isOwnRecord())
        return raFull;
    DBScreenApp->ShowInfo(QStringLiteral("Możesz tylko przeglądać dane - operacja innego użytkownika!"));
    return raReadOnly;
}
