#include "E_GrupyHR.h"

#include "C_GrupyHR.h"
#include "E_GrupyHRWizard.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFRGridView.h"
#include "platform/forms/TDataSetModel.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

TEGrupyHR::TEGrupyHR(TShellEGrupyHR &group) : TEData("EGrupyHR"), FMembers(group.Members)
{
    SetSysId(siGrupyHR);
    SetDisplayField("Nazwisko");
    for (const TGUIPresentType type : {vprNew, vptDelete, vptPrint, vptPreview})
        EnablePresent(type);
}

void TEGrupyHR::Describe(TEditorPages &pages)
{
    auto *const members = FList = new TFRGridView("EGrupyHR_GVOsoby");
    members->SetShell(&FMembers);
    members->Title = "Skład grupy";
    members->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    members->setMinimumHeight(fontMetrics().lineSpacing() * 16);
    members->GL()->SetEmptyText("Grupa nie ma jeszcze osób");
    members->OnGetCellParams = [this](TCellParams &cell) {
        cell.StrikeOut = FMembers.RecState() == TShellEGrupyOsobHR::rsRemoved;
        if (FMembers.RecState() != TShellEGrupyOsobHR::rsLoaded)
            cell.Color = cell.StrikeOut ? palette().placeholderText().color() : palette().link().color();
        if (cell.Field->FieldName() == QLatin1String("NazwiskoImiona"))
            cell.Icon = QIcon::fromTheme("user-identity");
    };

    const auto regroup = [this, members] {
        members->GL()->SetGroups(FGroupBy.split(u';', Qt::SkipEmptyParts));
        members->GL()->setFocus();
    };
    pages.Page(
        " &1 Skład grupy",
        Row{Field("Nazwisko", "Nazwa grupy : ").Wide().Required(), Field("idnuser", "Symbol grupy : ").Width(20)},
        Row{Input(FGroupBy, "&Grupuj wg.:")
                .Choices(
                    TChoices{{QString(""), "(nie grupuj)"}, {"Kontrahent_Nazwa", "Kontrahenta"}, {"dzial", "Działów"}})
                .OnChange(regroup),
            Button("Dodaj zestaw osób do listy", [this] { DoNew(); }).Hint("Ctrl+N").Enabled([this] {
                return GetPresentEnabled(vprNew);
            }),
            Button("Usuń osobę z listy", [this] { DoDelete(); }).Hint("Ctrl+D").Enabled([this] {
                return GetPresentEnabled(vptDelete);
            })},
        Control(members));
}

bool TEGrupyHR::GetPresentEnabled(TGUIPresentType type) const
{
    if (type == vprNew || type == vptDelete)
        return CanModify() && (type == vprNew || FMembers.HasRecords());
    return TEData::GetPresentEnabled(type);
}

bool TEGrupyHR::GetPresentVisible(TGUIPresentType type) const
{
    return type == vprNew || type == vptDelete || TEData::GetPresentVisible(type);
}

void TEGrupyHR::DoNew()
{
    if (ExecuteGroupMembersWizard(FMembers))
        View()->Refresh();
}

void TEGrupyHR::DoDelete()
{
    const TDataSet &members = *FMembers.GetDataSet();
    QStringList persons;
    for (const int row : FMembers.ChosenRows())
        persons += members.ValueAt(row, members["osobaGUID"]).toString();
    for (const QString &person : std::as_const(persons))
        FMembers.MarkGroupMemberRemoved(person);
}

void TEGrupyHR::DoPresent(int kind)
{
    FList->PrintDataSet(FList->Title, TPrintKind(kind), (*this)["Nazwisko"]->AsString());
}
