#include "TrustedPrograms.h"

#include <QFileInfo>
#include <QSettings>

#include "JClasses.h"
#include "platform/data/EError.h"

static const char *const Trusted = "ZaufaneProgramy";

static QString FileOf(const QString &program)
{
    const QFileInfo file(program);
    return file.exists() ? file.canonicalFilePath() : program;
}

void RequireTrust(const QString &program)
{
    const QString file = FileOf(program);
    if (QSettings().value(Trusted).toStringList().contains(file))
        return;
    if (!DBScreenApp->AskYesNo(QString("Ustawienia firmy wskazują program\n%1\n\nTo stanowisko jeszcze go nie "
                                       "uruchamiało. Zgódź się tylko, jeśli go znasz.\nCzy uruchamiać go tutaj?")
                                   .arg(file),
                               false))
        throw EAbort();
    TrustProgram(program);
}

void TrustProgram(const QString &program)
{
    QSettings settings;
    QStringList programs = settings.value(Trusted).toStringList();
    if (const QString file = FileOf(program); !programs.contains(file))
        settings.setValue(Trusted, programs += file);
}
