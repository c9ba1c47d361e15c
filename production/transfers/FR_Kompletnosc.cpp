#include "FR_Kompletnosc.h"

#include "crm/contracts/C_KontraktyZlecenia.h"
#include "framework/data/JDB.h"
#include "framework/data/SeenFields.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/grids/TGridList.h"
#include "production/closing/C_Lista_Zlecen_Czynnych.h"
#include "production/construction/C_TOBColumns.h"

// Transfers on the departments

static const QList<std::pair<QString, QString>> Bands{
    {"W1", "Wydział W 1"}, {"W2", "Wydział W 2"}, {"W3", "Wydział W 3"},
    {"W4", "Wydział W 4"}, {"W5", "Wydział W 5"}, {"W6", "Wydział W 6"},
    {"W7", "Wydział W 7"}, {"KOO", "Kooperacja"}, {"MWG", "Mag.wyr. gotow."}};

static TFieldDefsCollection RealisationColumns()
{
    TFieldDefsCollection columns{Col("TobSymbol", "Element", 22).Frozen(), Col("RysunekElementSymbol", "Rysunek", 12),
                                 Quantity("Szt", "Szt.", 6), Col("Ilosc_J", "Masa jedn.", 10).Format(MassFormat),
                                 Col("Masa_Total", "Masa całk.", 12).Format(MassFormat).Sum()};
    for (const auto &[name, caption] : Bands) {
        const TFieldDefsItem band[] = {Quantity(name + "_T", caption + "|Sztuk", 6),
                                       Quantity(name, caption + "|Przekazano", 8),
                                       Quantity(name + "_F", caption + "|Zostało", 7).Format("###,##0.###"),
                                       Col(name + "_D", caption + "|Data", 9).Format("yyyy-mm-dd"),
                                       Col("Masa_To_" + name, caption + "|Masa", 11).Format(MassFormat).Sum().Hidden(),
                                       Col("Masa_" + name, caption + "|Masa przek.", 11).Format(MassFormat).Sum()};
        for (const TFieldDefsItem &column : band) {
            columns[column.FieldName] = column;
            columns[column.FieldName].Version = LayoutsKnowNeeds;
        }
    }
    columns["Route"] = Col("Route", "Marszruta", 18);
    return columns;
}

TFRRealizacjaPrzekazow::TFRRealizacjaPrzekazow()
    : TFRWizardRows("Realizacja przekazów na wydziałach", "TobGUID", RealisationColumns())
{
    GL()->SetEmptyText("Zlecenie nie ma elementów");
    // What a department has finished stands out.
    OnGetCellParams = [this](TCellParams &cell) {
        const QString name = cell.Field->FieldName();
        if (name.endsWith(u"_F") && cell.Field->AsDecimal().IsZero() && Rows[name.chopped(1) + u'T']->AsDecimal() > 0)
            cell.Background = QColor(0, 160, 80, 90);
    };
}

void TFRRealizacjaPrzekazow::ReadCase(const QString &caseGUID)
{
    Read({"CALL pr_przesunieciaMW_Create_Temp_Zestawienie(0, ?, 'E', '')", caseGUID});
    for (const auto &[name, caption] : Bands) {
        const bool takesPart =
            Rows.HasRecords() && Rows.GetDataSet()->Aggregate("Sum(" + name + "_T)").value<TDecimal>() > 0;
        for (const QString &column : {name + "_T", name, name + "_F", name + "_D", "Masa_" + name})
            if (TField *const field = Rows.FindField(column))
                ShowWhileNeeded(*field, takesPart);
    }
}

// Completeness on W-1

TFRWizardRows *NewDetailList(const QString &storedId, bool withElement)
{
    const auto ofAll = [&](TColumnDef column) { return withElement ? column : column.Hidden(); };
    auto *const list = new TFRWizardRows(
        storedId, "GUID",
        {ofAll(Col("Rysunek_Symbol", "Rysunek", 9)), ofAll(Col("Element_Symbol", "Element", 9)),
         Col("Detal_Symbol", "Detal", 6), Col("Detal_Nazwa", "Nazwa", 18), Col("Asortyment_Nazwa", "Asortyment", 14),
         Col("Wymiar_XYZ_Str", "Wymiar", 14), Col("Gat_Stali_Atest", "Gatunek / atest", 16),
         Quantity("Ilosc_Seria", "Sztuk", 7), Quantity("ilosc_dowykonania", "Do wykonania", 9),
         Quantity("ilosc_wykonana", "Wykonano", 10), Col("Masa_Calkowita", "Masa całk.", 12).Format(MassFormat).Sum(),
         Col("Masa_Wykonana", "Masa wyk.", 12).Format(MassFormat).Sum()});
    list->GL()->SetEmptyText("Nie ma takich detali");
    return list;
}

TFRKompletacja::TFRKompletacja()
    : Elements(
          new TFRWizardRows("Kompletacja Elementów na W-1", "GUID",
                            {Col("Rysunek_Symbol", "Rysunek", 8), Col("Element_Symbol", "Element", 9),
                             Col("Element_Nazwa", "Nazwa", 20), Col("Numery_Kart", "Numery kart", 12),
                             Quantity("Ilosc_Seria", "Sztuk", 6), Col("Ilosc_J", "Masa jedn.", 10).Format(MassFormat),
                             Col("Ilosc_C_Total", "Masa całk.", 12).Format(MassFormat).Sum()})),
      Details(NewDetailList("Kompletacja Elementów na W-1 - detale", false))
{
    Elements->GL()->SetEmptyText("Nie ma takich elementów");
    auto *const across = new QSplitter(Qt::Vertical);
    across->addWidget(Elements);
    across->addWidget(Details);
    auto *const all = new QVBoxLayout(this);
    all->setContentsMargins({});
    all->addWidget(across);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    Details->Rows.GetDataSet()->SetOnFilterRecord(
        [this](TDataSet *detail) { return (*detail)["Element_GUID"]->AsString() == Elements->Key(); });
    Details->Rows.GetDataSet()->SetFiltered(true);
    connect(Elements->DS(), &TDataSource::DataChange, this, [this] { ReapplyFilter(Details->Rows.GetDataSet()); });
}

/// The filter asks the elements, which go first.
TFRKompletacja::~TFRKompletacja()
{
    Details->Rows.Close();
}

void TFRKompletacja::ReadCase(const QString &caseGUID, int mode)
{
    SqlWork->ExecSQL({"CALL pr_Kompletacja_GetView(?, 3, ?, '', '', '')", mode, caseGUID});
    Details->Read("SELECT D.* FROM temp_pr_kompletacja_detale D ORDER BY LPAD(Detal_Symbol, 20, ' ')");
    Elements->Read(
        "SELECT E.* FROM temp_pr_kompletacja_elementy E ORDER BY Rysunek_Symbol, NATURAL_SORT_KEY(Element_Symbol)");
}

// Transfers of elements

TShellPrzekazyElem::TShellPrzekazyElem()
{
    SetupShell(kmList, "p", "guid");
    Permissions = {};
    DefaultSQL = "SELECT p.* FROM `t_pr_pmw_przekazane_z` p ORDER BY NrPodzlec, Rysunek_Symbol, "
                 "NATURAL_SORT_KEY(Symbol), Wydzial";
    FieldDefs() = {Col("NrPodzlec", "Podzlecenie", 12),
                   Col("Rysunek_Symbol", "Rysunek", 9),
                   Col("Symbol", "Element", 10),
                   Col("Nazwa", "Nazwa", 22),
                   Col("Wydzial", "Wydział", 7),
                   Quantity("Ilosc_Seria", "Sztuk", 7),
                   Quantity("Ilosc_Przekazana", "Przekazano", 9),
                   Quantity("Ilosc_Pozostala", "Zostało", 8),
                   Col("Masa_Total", "Masa całk.", 12).Format(MassFormat).Sum(),
                   Col("Masa_Przekazana", "Masa przek.", 12).Format(MassFormat).Sum(),
                   Col("Data_Przekazu", "Data przekazu", 10).Format("yyyy-mm-dd")};
    const auto oneOf = [](const char *name, const char *label, const char *shown, const TSqlText &rows) {
        return Filter(name, label).Named(name).LookUp("GUID", shown, rows).Flags({ffEqu});
    };
    DefineFilters("FCPrzekazyElem",
                  {oneOf("wydzial", "Wydział", "Symbol;Nazwa", Departments),
                   oneOf("podzlecenie", "Podzlecenie", "NrWewn;Temat", TShellKontraktyZleceniaChoice::SQLOf("P")),
                   oneOf("zlec", "Zlecenie", "NrWewn;Temat", TShellKontraktyZleceniaChoice::SQLOf("Z"))});
}

void TShellPrzekazyElem::Read(TState state, bool ask, const QString &caseGUID)
{
    TFilterItem &order = *GetFilters()->Filters.FindByName("podzlecenie");
    if (order.ValueDown.isNull() && !caseGUID.isEmpty()) {
        order.ValueDown = caseGUID;
        order.Active = true;
    }
    FState = state;
    Close(); // whatever fails, the rows of another question are gone
    Reopen(ask);
}

QString TShellPrzekazyElem::ValueOf(const QString &filter, const QString &otherwise) const
{
    const TFilterItem &item = *GetFilters()->Filters.FindByName(filter);
    return item.Narrows() ? item.ValueDown.toString() : otherwise;
}

TSqlText TShellPrzekazyElem::GetPreOpenSQL()
{
    static const char *const states[] = {"zrobione", "niezrobione", "ALL"};
    return {"CALL pr_pmw_przekazane_z(?, ?, ?, 2, '', '')", states[FState],
            ValueOf("podzlecenie", ValueOf("zlec", "???")), ValueOf("wydzial", "")};
}

TFRPrzekazyElem::TFRPrzekazyElem() : TFRGridView("Przekazy elementów")
{
    SetShell(&Rows);
    GL()->SetEmptyText("Nie ma takich elementów");
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}
