#include "TextFiles.h"

#include <QSaveFile>
#include <QStringDecoder>

#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "platform/forms/TFormDialog.h"

QString ReadTextFile(const QString &fileName)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly))
        throw EError(QStringLiteral("Nie można odczytać pliku \"%1\": %2.").arg(fileName, file.errorString()));
    const QByteArray bytes = file.readAll();
    QStringDecoder utf8(QStringDecoder::Utf8);
    const QString text = utf8(bytes);
    if (!utf8.hasError())
        return text;
    QStringDecoder older("windows-1250");
    return older(bytes);
}

void WriteTextFile(const QString &fileName, const QString &text)
{
    QSaveFile file(fileName);
    if (!file.open(QIODevice::WriteOnly) || file.write(text.toUtf8()) < 0 || !file.commit())
        throw EError(QStringLiteral("Nie można zapisać pliku \"%1\": %2.").arg(fileName, file.errorString()));
}

void AddFileButtons(TFormDialog &dialog, const std::function<QString()> &contents,
                    const std::function<void(const QString &text)> &setContents)
{
    const auto fileName = std::make_shared<QString>();
    const QString extension = QStringLiteral("txt");
    const QString filter = QStringLiteral("Pliki tekstowe|*.TXT|Wszystkie pliki|*.*");
    dialog.AddSideButton(
        "&Otwórz",
        [=, &dialog] {
            if (!DBScreenApp->OpenFileDialog(*fileName, extension, filter))
                return;
            setContents(ReadTextFile(*fileName));
            dialog.View()->Refresh();
        },
        QStringLiteral("document-open"));
    dialog.AddSideButton(
        "&Zachowaj",
        [=] {
            if (DBScreenApp->SaveFileDialog(*fileName, extension, filter))
                WriteTextFile(*fileName, contents());
        },
        QStringLiteral("document-save"));
}
