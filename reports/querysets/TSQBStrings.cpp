#include "TSQBStrings.h"

#include "F_DBCSQDBExecute.h"
#include "platform/forms/TApplication.h"

TSQBStrings::TSQBStrings()
{
    const QString reports = QCoreApplication::applicationDirPath() + "/Reports";
    for (const QString folder : {"/PL", "/Kelt", ""}) {
        for (const QFileInfo &file : QDir(reports + folder).entryInfoList({"*.SQD", "*.SQB"}, QDir::Files)) {
            const QString name = file.completeBaseName();
            const bool isKnown =
                std::any_of(FQueries.begin(), FQueries.end(), [&](const TQuery &query) { return query.Name == name; });
            if (!isKnown)
                FQueries += {name, file.filePath()};
        }
    }
    std::sort(FQueries.begin(), FQueries.end(),
              [](const TQuery &a, const TQuery &b) { return a.Name.localeAwareCompare(b.Name) < 0; });
}

void TSQBStrings::FillMenu(QMenu &menu) const
{
    for (const TQuery &query : FQueries)
        menu.addAction(query.Name, &menu,
                       [file = query.FileName] { TApplication::Safely([&] { ExecuteQuerySetWindow(file); }); });
}
