#include "TFTesmarSubMain.h"

#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/WindowSize.h"

TModule<TFTesmarSubMain> FTesmarSubMain;

TFTesmarSubMain::TFTesmarSubMain()
{
    setObjectName(QStringLiteral("TFTesmarSubMain"));
    setWindowTitle(QStringLiteral("%1 - %2").arg(User->GetFullName(), QGuiApplication::applicationDisplayName()));
    statusBar()->addWidget(new QLabel(QStringLiteral("Użytkownik: %1").arg(User->GetFullName())));
    ShowPersons();
    resize(QSize(60, 36) * fontMetrics().height());
    RestoreWindowSize(this);
    show();
}

TFTesmarSubMain::~TFTesmarSubMain()
{
    StoreWindowSize(this);
}

void TFTesmarSubMain::ShowPersons()
{
    const auto persons = SqlWork->OpenQuery("SELECT Nazwisko, Imie1, stanowisko, nazwa_dzialu FROM osoby "
                                            "WHERE rodzaj = 1 AND deleted = 0 ORDER BY Nazwisko, Imie1");
    auto *const list = new QTreeWidget(this);
    list->setHeaderLabels({"Nazwisko", "Imię", "Stanowisko", "Dział"});
    list->setRootIsDecorated(false);
    for (; !persons->Eof(); persons->Next()) {
        auto *const row = new QTreeWidgetItem(list);
        for (int column = 0; column < list->columnCount(); ++column)
            row->setText(column, persons->Fields()[column]->AsString());
    }
    for (int column = 0; column < list->columnCount(); ++column)
        list->resizeColumnToContents(column);
    setCentralWidget(list);
}
