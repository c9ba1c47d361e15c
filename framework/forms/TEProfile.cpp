#include "TEProfile.h"

#include <QVariantList>

#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/grids/TGridSearch.h"
#include "framework/props/JClasses.h"
#include "framework/props/TDProfile.h"
#include "framework/props/TProfileStored.h"
#include "framework/props/Values.h"
#include "platform/data/TDataSource.h"
#include "platform/data/TField.h"
#include "platform/forms/TApplication.h"

TEProfile::TEProfile(const TDProfile &profiles, const TProfileStored &object, bool manage)
    : TFormDialog("Profile - wzorce..."), FProfiles(profiles), FObject(object), FManage(manage),
      FSource(std::make_unique<TDataSource>()), FGrid(new TGridList), FRename(new QAction("Zmień nazwę", FGrid)),
      FDelete(new QAction("&Usuń wzorzec", FGrid))
{
    setObjectName("TEProfile");
    FRename->setShortcut(QString("Ctrl+R"));
    FDelete->setShortcut(QString("Ctrl+D"));
    FGrid->addActions({FRename, FDelete});
    FGrid->setContextMenuPolicy(Qt::ActionsContextMenu);
    FGrid->SetColumns({Field("useridn", "Właściciel").Width(15), Field("name", "Nazwa").Width(40),
                       Field("utworzona", "Utworzono").Width(20)});
    FGrid->SetOption(dgEditing, false);
    FGrid->SetAutoFitColWidths(true);
    FGrid->setMinimumWidth(fontMetrics().averageCharWidth() * 80);
    FGrid->SortWhenTitleClick = true;
    FGrid->Search().ListFieldName = "name"; // not whose it is
    FGrid->SetEmptyText("Brak wzorców dla tego profilu.");
    FGrid->SetDataSource(FSource.get());
    SetForm(Form{
        Input(FAll, "Pokaż &wszystkie").OnChange([this] { Read(); }),
        Control(FGrid).Wide().Lines(12),
    });
    for (QAction *const action : {FRename, FDelete}) {
        QPushButton *const button = AddSideButton(action->text(), [action] { action->trigger(); });
        connect(action, &QAction::enabledChanged, button, &QWidget::setEnabled);
    }
    connect(FRename, &QAction::triggered, this, [this] { TApplication::Safely([this] { Rename(); }); });
    connect(FDelete, &QAction::triggered, this, [this] { TApplication::Safely([this] { Delete(); }); });
    connect(FSource.get(), &TDataSource::DataChange, this, &TEProfile::ShowChangeable);
    if (!manage) {
        AddButton("OK", mrOk);
        connect(FGrid, &QAbstractItemView::doubleClicked, this, &TEProfile::Accept);
    }
    AddButton(manage ? "Zamknij" : "Anuluj", mrCancel);
    Read();
}

TEProfile::~TEProfile() = default;

void TEProfile::Read(const QString &current)
{
    TSqlText sql("SELECT idn, useridn, name, utworzona FROM profile WHERE IdStored = ? AND typ = ? AND wersja = '6.0'",
                 FObject.Stored_IdStored, FObject.Stored_Type);
    if (!FAll)
        sql += TSqlText(" AND useridn = ? AND name <> ?", FProfiles.UserIdn(), DefaultProfileName);
    auto rows = SqlWork->OpenClientDataSet(sql + " ORDER BY name, useridn");
    rows->Locate("idn", current);
    FSource->SetDataSet(rows.get());
    FRows = std::move(rows);
    ShowChangeable();
}

/// What others have made is theirs; the default profile has no other name.
void TEProfile::ShowChangeable()
{
    const TDataSet *const rows = FSource->DataSet();
    const bool changeable =
        rows && !rows->IsEmpty() &&
        rows->FieldByName("useridn")->AsString().compare(FProfiles.UserIdn(), Qt::CaseInsensitive) == 0 &&
        rows->FieldByName("name")->AsString() != DefaultProfileName;
    FRename->setEnabled(changeable);
    FDelete->setEnabled(changeable);
}

void TEProfile::Rename()
{
    QString name = "Wzorzec 1";
    if (!DBScreenApp->InputQuery("Zmień nazwę wzorca", "Podaj nazwę:", name) || name.trimmed().isEmpty())
        return;
    const QString idn = FRows->FieldByName("idn")->AsString();
    const QVariant namesake = FRows->Lookup("useridn;name", QVariantList{FProfiles.UserIdn(), name}, "idn");
    if (name == DefaultProfileName || (namesake.isValid() && namesake != idn))
        return DBScreenApp->ShowMessage("Profil o takiej nazwie już istnieje.");
    SqlWork->ExecSQL({"UPDATE profile SET name = ? WHERE idn = ?", name, idn});
    Read(idn);
}

void TEProfile::Delete()
{
    const QString question = QString("Usunąć wzorzec \"%1\"?").arg(FRows->FieldByName("name")->AsString());
    if (!DBScreenApp->AskYesNo(question))
        return;
    SqlWork->ExecSQL({"DELETE FROM profile WHERE idn = ?", FRows->FieldByName("idn")->AsString()});
    Read();
}

QString TEProfile::Choose()
{
    return exec() == mrOk ? FChosenIdn : QString();
}

bool TEProfile::CanAccept()
{
    if (FRows->IsEmpty())
        return false;
    const bool isOwn = FRows->FieldByName("useridn")->AsString() == FProfiles.UserIdn();
    FChosenIdn = isOwn ? FRows->FieldByName("idn")->AsString() : TakeOver();
    return true;
}

/// A copy for the user. His own template of that name makes way for it.
QString TEProfile::TakeOver()
{
    const QString owner = FRows->FieldByName("useridn")->AsString();
    QString name = FRows->FieldByName("name")->AsString();
    if (name == DefaultProfileName)
        name = owner;
    const TSqlText own("WHERE IdStored = ? AND typ = ? AND useridn = ? AND name = ", FObject.Stored_IdStored,
                       FObject.Stored_Type, FProfiles.UserIdn());
    const auto isTaken = [&](const QString &wanted) {
        return SqlWork->GetIntegerValue("SELECT COUNT(*) FROM profile " + own + TSqlText::Value(wanted)) > 0;
    };
    const QString idn = NewGUIDString();

    TSaveScope save(*SqlWork->GetConnection());
    if (isTaken(name)) {
        int number = 2;
        const auto older = [&] { return QString("%1_old_%2").arg(name.left(90)).arg(number); };
        while (isTaken(older()))
            ++number;
        SqlWork->ExecSQL(TSqlText("UPDATE profile SET name = ? ", older()) + own + TSqlText::Value(name));
    }
    SqlWork->ExecSQL({"INSERT INTO profile (idn, useridn, OwnerGUID, typ, IdStored, name, valuex, uwagi, utworzona) "
                      "SELECT ?, ?, ?, typ, IdStored, ?, valuex, uwagi, NOW() FROM profile WHERE idn = ?",
                      idn, FProfiles.UserIdn(), FProfiles.OwnerGUID(), name, FRows->FieldByName("idn")->AsString()});
    save.Commit();
    return idn;
}
