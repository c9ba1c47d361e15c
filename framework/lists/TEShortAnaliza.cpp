#include "TEShortAnaliza.h"

#include "TFGridList.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/IDBExport.h"
#include "framework/props/Files.h"
#include "framework/props/JClasses.h"

TEShortAnaliza::TEShortAnaliza(const QString &caption, QWidget *picture) : TFormDialog(caption), FGrid(new TFGridList)
{
    setObjectName(QStringLiteral("EShortAnaliza"));
    FGrid->SetStoredId(objectName());
    FGrid->OnRefresh = [this] { Reload(); };
    for (QWidget *const page : {static_cast<QWidget *>(FGrid), picture})
        if (page)
            page->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    Pages pages{Page("  Zestawienie  ", Control(FGrid))};
    if (picture)
        pages.Children.push_back(Page("  Grafika  ", Control(picture)));
    SetForm(Form{Control(Tools()), pages});
    AddButton(QStringLiteral("OK"), mrOk);
    AddButton(QStringLiteral("Anuluj"), mrCancel);
}

QWidget *TEShortAnaliza::Tools()
{
    auto *const bar = new QToolBar;
    const auto print = [&](const char *text, const char *key, const char *icon, TPrintKind kind) {
        bar->addAction(new TActionCore(this, {.Caption = QString::fromUtf8(text),
                                              .Key = key,
                                              .Execute = [this, kind] { FGrid->PrintDataSet(windowTitle(), kind); },
                                              .Icon = icon,
                                              .Enabled = [this] { return FGrid->HasData(); }}));
    };
    bar->addAction(StandardAction(this, gtRefreshF5));
    print("Drukuj", "Ctrl+P", "document-print", pkPrint);
    print("Podgląd", "", "document-print-preview", pkPreview);
    bar->addSeparator();
    bar->addAction(new TActionCore(this, {.Caption = QStringLiteral("Zapisz do pliku arkusza"),
                                          .Execute = [this] { SaveSheet(); },
                                          .Icon = QStringLiteral("x-office-spreadsheet"),
                                          .Visible = [] { return DBExport != nullptr; },
                                          .Enabled = [this] { return FGrid->HasData(); }}));
    bar->addAction(StandardAction(this, gtExport));
    bar->addAction(StandardAction(this, gtEditCopy));
    return bar;
}

void TEShortAnaliza::SaveSheet()
{
    QString name = SanitizeFileName(windowTitle().replace('/', '_')) + QStringLiteral(".xlsx");
    if (DBScreenApp->SaveFileDialog(name, "xlsx", "Arkusze Excel|*.xlsx"))
        DBExport->Execute(TExportedRows::Of(*FDataSet), etExcel, name);
}

IDBGUIViewer *TEShortAnaliza::MainViewer()
{
    return FGrid;
}

bool TEShortAnaliza::Reload()
{
    if (!FDataSet)
        return true;
    FGrid->DS()->SetDataSet(nullptr);
    FDataSet->Close();
    if (!BeforeReload())
        return false;
    FDataSet->Open();
    FGrid->DS()->SetDataSet(FDataSet);
    return true;
}

bool TEShortAnaliza::ShowAnalysis()
{
    return Reload() && exec() == mrOk;
}
