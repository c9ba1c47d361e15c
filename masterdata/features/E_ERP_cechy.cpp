#include "E_ERP_cechy.h"

#include "C_ERP_cechy.h"
#include "framework/data/IDBExtRecord.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFDBChild.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

// Classes

TEERP_cechy_def::TEERP_cechy_def(TShellEERP_cechy_def &record) : TEData("EERP_cechy_def"), FRecord(record)
{
    SetSysId(siERP_cechy_def);
    SetDisplayField("nazwa");
    resize(fontMetrics().averageCharWidth() * 110, fontMetrics().height() * 30);
}

void TEERP_cechy_def::Describe(TEditorPages &pages)
{
    const auto has = [this](const char *field) { return [this, field] { return (*this)[field]->AsInteger() != 0; }; };
    const auto choices = [this](const char *field) {
        return FRecord.FieldDefs()[QLatin1String(field)].EditorOptions.Choices(*(*this)[field]);
    };
    pages.Page("  &1 Dane ogólne  ", Field("nazwa", "Nazwa klasy :").Wide().Required(),
               Field("kontekst_tabel", "Dotyczy :").Choices(choices("kontekst_tabel")).Required(),
               Field("priorytet", "Priorytet :"),
               Field("radio_button", "Wybór wartości :").Choices(choices("radio_button")).As(ekRadio),
               Field("EditValue", "Edycja :").Choices(choices("EditValue")).As(ekRadio),
               Row{Field("ma_DataOd", "Ma pierwszą datę").As(ekCheck),
                   Field("tekst_DataOd", "Opis pierwszej daty :").Width(30).Enabled(has("ma_DataOd"))},
               Row{Field("ma_DataDo", "Ma drugą datę").As(ekCheck),
                   Field("tekst_DataDo", "Opis drugiej daty :").Width(30).Enabled(has("ma_DataDo"))});
    pages.Page(" &2 Lista cech ", Grid(FRecord.Features.DS()).Lines(16));
}

// The features of a record

namespace {

class TEerp_cechy_links : public TEOkCancelDlg
{
public:
    TEerp_cechy_links(const QVariant &objectGUID, const QString &objectTable, const QString &name);

protected:
    bool CanAccept() override;
    void reject() override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void ShowCell(TCellParams &cell) const;
    void ManageClasses();

    const QString FTable;
    TShellErpCechyLinks FLinks;
    TDataSource FSource{nullptr, FLinks.GetDataSet()};
    TGridList *FGrid;
};

TEerp_cechy_links::TEerp_cechy_links(const QVariant &objectGUID, const QString &objectTable, const QString &name)
    : TEOkCancelDlg("Ustawienie cech ..."), FTable(objectTable), FLinks(objectGUID, objectTable), FGrid(new TGridList)
{
    FLinks.Prepare();
    FGrid->SetDataSource(&FSource);
    FGrid->SetOption(dgEditing, true);
    FGrid->DisableDownKeyAppend = true;
    FGrid->SetIndicators(inCheck);
    FGrid->SetEmptyText("Nie ma jeszcze żadnej cechy. Wprowadź je przyciskiem \"Zarządzaj cechami\".");
    FGrid->Model()->IsChecked = [this](int row) {
        return FLinks.GetDataSet()->ValueAt(row, FLinks["Checked"]).toInt() != 0;
    };
    FGrid->Model()->SetChecked = [this](int, bool on) { FLinks.Choose(on); };
    FGrid->Model()->OnGetCellParams = [this](TCellParams &cell) { ShowCell(cell); };
    FGrid->installEventFilter(this);
    const int line = fontMetrics().height();
    FGrid->setMinimumSize(line * 66, line * 20);

    const auto verdict = [this] {
        static const char *const texts[] = {"", " Uwaga, są grupy gdzie nie zaznaczono żadnego pola wyboru!",
                                            " Należy wybrać jedną i tylko jedną z możliwych opcji!"};
        return QString::fromUtf8(texts[FLinks.Verdict()]);
    };
    SetForm(Form{Text("Dotyczy " + name).Heading().Visible([name] { return !name.isEmpty(); }), Control(FGrid),
                 Text(verdict)});
    connect(&FSource, &TDataSource::DataChange, this, [this] { View()->Refresh(); });

    if (TPlaces::CanOpen(siERP_cechy_def))
        AddSideButton("Zarządzaj cechami", [this] { ManageClasses(); });
    const auto choose = [this](const char *caption, bool on, bool ofClass) {
        auto *const action = new QAction(QString::fromUtf8(caption), FGrid);
        connect(action, &QAction::triggered, this, [this, on, ofClass] { FLinks.ChooseMany(on, ofClass); });
        FGrid->addAction(action);
    };
    choose("Zaznacz wszystkie", true, false);
    choose("Zaznacz dla tej cechy", true, true);
    choose("Odznacz wszystkie", false, false);
    choose("Odznacz dla tej cechy", false, true);
    FGrid->setContextMenuPolicy(Qt::ActionsContextMenu);
}

void TEerp_cechy_links::ShowCell(TCellParams &cell) const
{
    static const QColor colours[] = {{}, QColor(255, 255, 210), QColor(255, 128, 0)};
    if (cell.Field->FieldName() == QLatin1String("GUI_Msg"))
        cell.Background = colours[FLinks["GUI_Status"]->AsInteger()];
    if (cell.Field->FieldName() == QLatin1String("fixed") && cell.Field->AsInteger() != 0)
        cell.Background = colours[1];
    cell.Bold = cell.Field->FieldName() == QLatin1String("def_Nazwa");
}

/// Space ticks, unless a value is being typed.
bool TEerp_cechy_links::eventFilter(QObject *watched, QEvent *event)
{
    if (watched == FGrid && event->type() == QEvent::KeyPress &&
        static_cast<QKeyEvent *>(event)->key() == Qt::Key_Space && FLinks.HasRecords()) {
        const TField *const column = FGrid->Model()->FieldAt(FGrid->CurrentColumnIndex());
        if (!column || column->ReadOnly()) {
            FLinks.Choose(FLinks["Checked"]->AsInteger() == 0);
            return true;
        }
    }
    return TEOkCancelDlg::eventFilter(watched, event);
}

/// New classes and features are there afterwards.
void TEerp_cechy_links::ManageClasses()
{
    FLinks.Recompute();
    if (FLinks.IsChanged() && DBScreenApp->AskYesNo("Czy zapisać wprowadzone zmiany?"))
        FLinks.Save();
    TPlaces::Place(siERP_cechy_def)->Browse(FTable);
    FLinks.Prepare();
}

bool TEerp_cechy_links::CanAccept()
{
    FLinks.Recompute();
    if (FLinks.Verdict() != TShellErpCechyLinks::vtOptionMissing) {
        FLinks.Save();
        return true;
    }
    DBScreenApp->ShowWarning("Należy wypełnic wszystkie pola wyboru (wybrać jedną i tylko jedną z możliwych opcji)!");
    return false;
}

/// What was chosen already stands on the server, not in the table's changes.
void TEerp_cechy_links::reject()
{
    setProperty(Signs::Typed, FLinks.IsChanged() || FLinks.IsEditing());
    TEOkCancelDlg::reject();
}

} // namespace

bool EditErpCechyLinks(const QVariant &objectGUID, const QString &objectTable, const QString &name)
{
    return TEerp_cechy_links(objectGUID, objectTable, name).Execute();
}

void AddFeatureCommands(TFDBChild &list, const IDBExtRecord &record, const QString &caption, const Right &needs,
                        const QString &submenu)
{
    const auto edit = [&record] {
        EditErpCechyLinks(record.GetKeyValue(), record.GetTableName(), record.GetCaption());
    };
    list.AddAction(list.ForCurrent({caption, {}, needs, edit, "tag"}), submenu);
    list.AddAction(
        {.Caption = "Dodaj cechę",
         .Needs = {"SL_OGOLNE", rlCreate},
         .Execute = [&record] { TPlaces::Place(siERP_cechy_def)->ModifyItem({}, omNew, record.GetTableName()); },
         .Icon = "tag-new",
         .Visible = [] { return TPlaces::CanOpen(siERP_cechy_def); }},
        submenu);
}
