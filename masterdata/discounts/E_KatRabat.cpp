#include "E_KatRabat.h"

#include <QPushButton>

#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/prices/C_PriceSettings.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TDBGridMT.h"

TEKatRabat::TEKatRabat(TShlTabRabat &table) : TFormDialog("Kategorie rabatu..."), FTable(table), FGrid(new TDBGridMT)
{
    setObjectName("EKatRabat");
    FGrid->SetOptions(dgEditing | dgTitles | dgColumnResize | dgColLines | dgRowLines);
    FGrid->DisableDownKeyAppend = true;
    FGrid->Paper.LeadsDown = true;
    FGrid->setMinimumSize(fontMetrics().averageCharWidth() * 90, fontMetrics().height() * 14);
    FGrid->SetDataSource(&FCells);
    FMatrix.SetLogChanges(false);
    const auto showsInfo = [this] { return FShowsInfo; };
    SetForm(Form{Group("Matryca rabatów... ", Control(FGrid)),
                 Group("Cennik... ", Text([this] {
                           return QString("Tylko dla wskazanej komórki: %1, %2.")
                               .arg(FGoods.Names.value(CurrentOf(FGoods)),
                                    FContractors.Names.value(CurrentOf(FContractors)));
                       }),
                       Row{Shown("procent", "Wartość rabatu:").Width(9),
                           Lookup("cennik", "Cennik:", Lookups::PriceClasses).Width(30).Required()}),
                 Input(FShowsInfo, "Pokaż zbiorcze informacje"),
                 Group("Kontrahenci i towary o danej klasie rabatowej.",
                       Text([this] { return CountOf(FContractors, "Kontrahentów: %1"); }),
                       Text([this] { return CountOf(FGoods, "Towarów: %1"); }))
                     .Visible(showsInfo)},
            ValuesOf(FTable.DS()));
    AddSideButton("Kopiuj kolumnę", [this] { CopyClass(FContractors, "Dodanie nowej klasy rabatowej kontrahenta"); });
    AddSideButton("Kopiuj wiersz", [this] { CopyClass(FGoods, "Dodanie nowej klasy rabatowej towaru"); });
    for (const auto &[caption, key, side, title] :
         {std::tuple("Lista kontrahentów", Qt::Key_F11, &FContractors, "Kontrahenci o klasie '%1'"),
          {"Lista towarów", Qt::Key_F12, &FGoods, "Towary o klasie \"%1\""}}) {
        const auto show = [this, side = side, title = title] { ShowMembers(*side, title); };
        AddSideButton(caption, show)->setToolTip(QKeySequence(key).toString());
        addAction(caption, QKeySequence(key), this, show);
    }
    AddButton("OK", mrOk);
    AddButton("Anuluj", mrCancel);
    const auto moved = [this] {
        LocateCell(CurrentOf(FGoods), CurrentOf(FContractors));
        View()->Refresh();
    };
    connect(FGrid, &TDBGridMT::ColEnter, this, moved);
    connect(&FCells, &TDataSource::DataChange, this, moved);
    BuildGrid();
}

TEKatRabat::~TEKatRabat()
{
    delete FGrid; // before its rows
}

void TEKatRabat::BuildGrid()
{
    const int row = CurrentOf(FGoods), column = CurrentOf(FContractors);
    for (TSide *const side : {&FGoods, &FContractors}) {
        side->Keys.clear();
        side->Names.clear();
        const auto classes = SqlWork->OpenQuery(
            {"SELECT idn, nazwa FROM klasyrabatowe WHERE typ = ? ORDER BY nazwa", QString(side->Type)});
        for (; !classes->Eof(); classes->Next()) {
            side->Keys += (*classes)["idn"]->AsInteger();
            side->Names += (*classes)["nazwa"]->AsString();
        }
    }
    FCells.SetDataSet(nullptr);
    FMatrix.Close();
    FMatrix.ClearFields();
    TField *const name = CreateDataSetField<TStringField>(&FMatrix, "klasa", fkData, {}, "Klasa towarów");
    QList<TField *> discounts;
    for (const QString &contractors : std::as_const(FContractors.Names)) {
        discounts += CreateDataSetField<TFMTBCDField>(&FMatrix, 'k' + QString::number(discounts.size()), fkData, {},
                                                      contractors);
        discounts.last()->SetDisplayFormat(PercentFormat);
    }
    FMatrix.CreateDataSet();
    for (int r = 0; r < FGoods.Keys.size(); ++r) {
        FMatrix.Append();
        name->SetValue(FGoods.Names[r]);
        for (int c = 0; c < discounts.size(); ++c)
            if (LocateCell(r, c))
                discounts[c]->SetValue(FTable["procent"]->Value());
        FMatrix.Post();
    }
    name->SetReadOnly(true);
    for (TField *const discount : std::as_const(discounts)) {
        discount->OnSetText = [](TField *field, const QString &text) {
            if (text.trimmed().isEmpty())
                return;
            const auto percent = ParseNumber(QString(text).remove(u'%'));
            if (!percent || *percent > 100)
                throw EError(percent ? DiscountTooHigh : "Wartość nie jest liczbą");
            field->SetValue(QVariant::fromValue(*percent));
        };
        discount->OnChange = [this](TField *field) { CellEdited(*field); };
    }
    FCells.SetDataSet(&FMatrix);
    FMatrix.SetRecNo(row + 1);
    FGrid->FocusFieldColumn('k' + QString::number(column));
    LocateCell(row, column);
    View()->Refresh();
}

bool TEKatRabat::LocateCell(int row, int column)
{
    FTable.PostIfEditing();
    return FTable.LocatePair(FGoods.Keys.value(row, -1), FContractors.Keys.value(column, -1));
}

void TEKatRabat::CellEdited(const TField &cell)
{
    if (!LocateCell(CurrentOf(FGoods), cell.FieldName().mid(1).toInt()))
        return;
    FTable.EditIfNeeded();
    FTable["procent"]->SetValue(cell.Value());
    FTable.Post();
}

int TEKatRabat::CurrentOf(const TSide &side) const
{
    return &side == &FGoods ? qMax(0, FMatrix.RecNo() - 1) : FGrid->GetCurrentFieldName().mid(1).toInt();
}

void TEKatRabat::CopyClass(const TSide &side, const QString &caption)
{
    QString name;
    if (CurrentOf(side) < 0 || !DBScreenApp->InputQuery(caption, "Podaj nazwę klasy:", name))
        return;
    const int source = side.Keys[CurrentOf(side)], copy = FTable.AddDiscountClass(side.Type, name);
    FTable.CopyDiscountClassValues(side.Type, source, copy);
    BuildGrid();
    // What is typed next are the discounts of the new class, one after another.
    const int place = int(side.Keys.indexOf(copy));
    const bool isRow = &side == &FGoods;
    FMatrix.SetRecNo(isRow ? place + 1 : 1);
    FGrid->Paper.LeadsDown = !isRow;
    FGrid->BeginRow();
    if (!isRow)
        FGrid->FocusFieldColumn('k' + QString::number(place));
    FGrid->setFocus();
}

TSqlText TEKatRabat::MembersOf(const TSide &side) const
{
    return " FROM " + TSqlText::Name(side.Table) +
           TSqlText(" K WHERE K.klasarabatowa = ? AND K.deleted = 0 AND ", side.Keys.value(CurrentOf(side), -1)) +
           (&side == &FContractors ? VisibleContractors("K") : InUsersGroups("K"));
}

QString TEKatRabat::CountOf(const TSide &side, const QString &text) const
{
    if (!FShowsInfo)
        return {};
    return side.Names.value(CurrentOf(side)) + " – " +
           text.arg(SqlWork->GetIntegerValue("SELECT COUNT(*)" + MembersOf(side)));
}

void TEKatRabat::ShowMembers(const TSide &side, const QString &caption)
{
    const auto members = SqlWork->OpenClientDataSet("SELECT Symbol, Nazwa" + MembersOf(side) + " ORDER BY Symbol");
    TDataSource source(nullptr, members.get());
    TFormDialog list(caption.arg(side.Names.value(CurrentOf(side))));
    list.SetForm(Form{
        Grid(&source, {Field("Symbol", "Symbol").Width(18), Field("Nazwa", "Nazwa").Width(60)}).Lines(16).ReadOnly()});
    list.AddButton("Zamknij", mrCancel);
    list.exec();
}

bool TEKatRabat::CanAccept()
{
    FMatrix.CheckBrowseMode();
    FTable.PostIfEditing();
    return FTable.ApplyChanges();
}

void TEKatRabat::reject()
{
    setProperty(Signs::Typed, FTable.GetChangeCount() > 0 || FTable.IsEditing());
    TFormDialog::reject();
}

bool EditDiscountTable()
{
    SynchroniseDiscountTable();
    TShlTabRabat table;
    table.Reopen();
    return TEKatRabat(table).exec() == mrOk;
}
