#include "JClasses.h"

IDBScreenApplication *DBScreenApp = nullptr;
IApplicationSupport *AppSupport = nullptr;
IUser *User = nullptr;
TDProfile *ProfileStore = nullptr;
IEventLog *EventLog = nullptr;

static TAppLanguagesPersist WithoutTranslations;
TAppLanguagesPersist *AppLanguages = &WithoutTranslations;

QString HelpServer;

bool IDBScreenApplication::AskDespite(const QString &done, const QString &lines)
{
    return lines.isEmpty() ||
           AskYesNo("Na innym stanowisku " + done + " w tym czasie:\n" + lines + "\n\nCzy mimo to zapisać?", false);
}

bool TAppLanguagesPersist::TryTranslate(const QString &text, const QString &language, int kind, QString &result)
{
    const QString wanted = language.isEmpty() ? TargetLanguage : language;
    for (const int category : {kind, 0}) {
        if (HasTranslation(text, wanted, category)) {
            result = GetTranslation(text, wanted, category);
            return true;
        }
    }
    return false;
}

QString TAppLanguagesPersist::TranslateOrKeep(const QString &text, const QString &language, int kind)
{
    QString result;
    return TryTranslate(text, language, kind, result) ? result : text;
}

void TAppLanguagesPersist::StoreTranslation(const QString &text, const QString &language, int kind,
                                            const QString &translation)
{
    const QString wanted = language.isEmpty() ? TargetLanguage : language;
    if (HasTranslation(text, wanted, kind))
        UpdateTranslation(text, wanted, kind, translation);
    else
        InsertTranslation(text, wanted, kind, translation);
}

int PrintKindToReportMode(int kind)
{
    switch (kind) {
    case 1:
        return 0;
    case 2:
        return 1;
    case 3:
        return 2;
    case 4:
        return 8;
    case 5:
        return 9;
    default:
        return 7;
    }
}

bool OpenHelpWikiPage(const QString &title)
{
    if (HelpServer.isEmpty())
        return false;
    QUrl page(HelpServer + QStringLiteral("/wiki/index.php"));
    page.setQuery(QStringLiteral("title=") + QString::fromLatin1(QUrl::toPercentEncoding(title)), QUrl::StrictMode);
    return QDesktopServices::openUrl(page);
}
