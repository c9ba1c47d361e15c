#include "E_OpngE.h"

#include "C_BufferSave.h"
#include "C_OpngE.h"
#include "C_OrderPick.h"
#include "D_OpngE.h"
#include "E_EdycjaWyjazdulDlg.h"
#include "E_NgEVatDlg.h"
#include "E_OppoE.h"
#include "E_Oppo_corrE.h"
#include "documents/editors/E_Sprzedaz.h"
#include "documents/editors/FR_PositionsPreview.h"
#include "documents/guards/C_CreditLimits.h"
#include "documents/header/C_DocumentCurrency.h"
#include "documents/prices/C_PositionPrice.h"
#include "documents/sales/D_Sprzedaz.h"
#include "documents/stock/D_OperDelta.h"
#include "documents/values/C_RowChanges.h"
#include "documents/vat/C_NonDeductibleVat.h"
#include "documents/vat/FR_Vat.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "masterdata/contractors/C_PlacesKontrahent.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/Later.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"
#include "shell/user/TIUser60.h"

static const TMemoSetting DeliveryTermsOnInvoices("Zamowienia", "Tresc Warunki Dostawy na FV", "");
static const TSetting<bool> ServerWorksOutVatStructure("", "Rejestr_vat_struktura_naliczenie_by_call", false);

bool EditBufferedDocument(TDOpngE &module)
{
    TShellOpngE &document = module.Header;
    const QString guid = document.KeyValueAsString();
    const int kind = document["rodzaj"]->AsInteger();
    const QVariantList formerPayment = module.IsNew() ? QVariantList() : StoredPayment(guid);
    bool saved = false;
    {
        TEOpngE window(module);
        window.OpenRecord(document);
        saved = window.IsSaved();
    }
    module.Close();
    if (saved)
        FinishDocument(guid, kind, formerPayment);
    return saved;
}

TEOpngE::TEOpngE(TDOpngE &module)
    : TETradeHeader("EOpngE", *module.Header.GetDataSet(), module.Header.HeaderRules(), module.IsNew()),
      FModule(module), FDocument(module.Header), FVatRows(module.VatRows)
{
    FEditing.DrawNumber = FEditing.DrawInternalNumber;
    FEditing.WorkOutVat = [this](const QString &field) { WorkOutVat(field); };
    FVatRows.FollowsPositions = FEditing.HasPositions;
    FParty.KontrahChosen = [this] {
        if (std::exchange(FWasRefused, false))
            View()->GoTo(FParty.KontrahField); // another may be named instead of the former one
        else
            GoOnWithGoods();
    };
    AddDocumentCommands({.Caption = "Selekcja pozycji zamówień",
                         .Execute = [this] { PickFromOrders(); },
                         .Visible = [this] { return RealisesOrders(FEditing.Kind.Kind); },
                         .Enabled = [this] { return IsFree(); }});
    AddOwnCommands();
    FTakeSoon.setSingleShot(true);
    FTakeSoon.callOnTimeout(this, &TEOpngE::TakeChanges);
    FMessages.callOnTimeout(this, &TEOpngE::CheckMessages);
}

TEOpngE::~TEOpngE()
{
    DS()->disconnect(this);
}

QString TEOpngE::State(const char *column) const
{
    return FDocument.Record()[column]->AsString();
}

TDataSet &TEOpngE::PositionRows() const
{
    return *FModule.Positions.GetDataSet();
}

void TEOpngE::AddOwnCommands()
{
    const auto check = [this] {
        if (PostHeader() && FDocument.CheckStockShortages(false))
            DBScreenApp->ShowInfo("Stany magazynowe pozwalają zapisać ten dokument.");
    };
    const auto checkLimits = [this] {
        bool paysLater = IsPaidLater(FDocument["sposobplatn"]->AsInteger());
        MayBeginDocument(FDocument["KontrGUID"]->AsString(), FDocument.KeyValueAsString(), paysLater, true);
    };
    const auto hasPositions = [this] { return FEditing.HasPositions; };
    const std::initializer_list<TCommand> checks{
        {.Caption = "Sprawdzenie braków / na dzień",
         .Execute = check,
         .Visible = hasPositions,
         .Enabled = [this] { return IsFree(); }},
        {.Caption = "Sprawdź limity",
         .Execute = checkLimits,
         .Visible = [this] { return KindUsesCredit(FEditing.Kind.Kind); },
         .Enabled = [this] { return !FDocument["KontrGUID"]->AsString().isEmpty(); }}};
    for (const TCommand &command : checks)
        TPersistForm::AddAction(command, DocumentMenu());
    AddEdiCommand();
    TPersistForm::AddAction({.Caption = "Edytuj wyjazd",
                             .Execute = [this] { EditTrip(); },
                             .Visible = hasPositions,
                             .Enabled = [this] { return CanModify(); }},
                            DocumentMenu());
    // A colleague's consent, without leaving the document.
    auto *const user = dynamic_cast<TIUser60 *>(User);
    TPersistForm::AddAction({.Caption = "Włącz Tryb Autoryzacji",
                             .Execute = [user] { user->EnterAuthorizationMode(); },
                             .Visible = [user] { return user && !user->HasModes(); }},
                            DocumentMenu());
    TPersistForm::AddAction({.Caption = "Wyłącz Tryb Autoryzacji",
                             .Execute = [user] { user->LeaveModes(); },
                             .Visible = [user] { return user && user->HasModes(); }},
                            DocumentMenu());
}

// What is seen

void TEOpngE::PrepareRecord(const QVariant &, TEditMode)
{
    FDocument.ReadIfStale();
}

void TEOpngE::Describe(TEditorPages &pages)
{
    if (FEditing.HasPositions) {
        const bool isCorrection = IsCorrectionDocument(*DataSet()); // it gets its positions when it is saved
        TShellBufferRows &rows =
            isCorrection ? static_cast<TShellBufferRows &>(FModule.Corrections) : FModule.Positions;
        const TFPositionsPreview::TFieldNames changes{"b_towrsymb", "j_towrnazwa", "d_ilosc", "j_cenanet",
                                                      "d_wartnetWal"};
        FEditing.Tables.push_back(Control(new TFPositionsPreview(
            *FDocument.GetDataSet(), *rows.GetDataSet(), SeesPricesOf(FEditing.Kind), [this] { ShowPozycje(); },
            isCorrection ? changes : TFPositionsPreview::TFieldNames())));
    }
    if (HasVatTable(FDocument.ReadOnly())) {
        FVatRows.Load();
        PlaceVatTable(FVatRows);
        FVat->EditElsewhere = [this] { EditVatTable(); };
    }
    pages.Head = {Text([this] { return HeadText(); }).Heading(),
                  // It keeps its line: what stands below would move under somebody's mouse.
                  Text([this] { return Faults().isEmpty() ? QString(" ") : Faults(); })};
    DescribeHeader(pages);
    pages.Find("4 Informacje dodatkowe")->Children.push_back(Counters());
    pages.Find("5 Warunki dostawy")->Children.push_back(Row{Button("Uwagi zgodne z językiem", [this] {
        TakeDeliveryTerms();
    })});
}

/// Numbers that the clerk has drawn for it from the company's own series.
TFormElement TEOpngE::Counters()
{
    Row counters{};
    for (const auto rows = SqlWork->OpenQuery({"SELECT RIGHT(d.nazwa, 1) AS nr, d.opis, c.wartosc_txt "
                                               "FROM auto_num_def d "
                                               "LEFT JOIN erp_obj_counters_values_e c ON c.objTable = 'opng' "
                                               "AND c.objGUID = ? AND c.nr = RIGHT(d.nazwa, 1) "
                                               "WHERE d.nazwa LIKE 'obj_counter__' ORDER BY d.nazwa",
                                               FDocument.KeyValue()});
         !rows->Eof(); rows->Next()) {
        const int counter = (*rows)["nr"]->AsInteger();
        FCounters[counter] = (*rows)["wartosc_txt"]->AsString();
        counters.Children.push_back(
            Text([=, this] { return QString("%1: %2").arg(QString::number(counter), FCounters[counter]); }));
        counters.Children.push_back(
            Button("…", [=, this] { DrawCounter(counter); }).Hint((*rows)["opis"]->AsString()).Enabled([=, this] {
                return CanModify() && FCounters[counter].isEmpty();
            }));
    }
    return Group{"Liczniki półautomatyczne", counters};
}

void TEOpngE::DrawCounter(int counter)
{
    if (!PostHeader())
        return;
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"CALL erp_obj_counters_values_e_1_rec_tools('Set.semi.auto.number', 'OP', ?, ?, '', '', '')",
                      FDocument.KeyValue(), counter});
    save.Commit();
    FCounters[counter] = SqlWork->GetStringValue(
        {"SELECT wartosc_txt FROM erp_obj_counters_values_e WHERE objTable = 'opng' AND objGUID = ? AND nr = ?",
         FDocument.KeyValue(), counter});
    ShowServersAnswer();
}

/// What the document is, where its goods go, whose it is and at which rate.
QString TEOpngE::HeadText() const
{
    if (!FDocument.HasRecords())
        return {};
    QStringList parts{State("LabelInfo1"), State("LabelInfo2"), FDocument["kontrnazwa"]->AsString(),
                      State("LabelInfo5"), FDocument["Tymczasowa"]->AsInteger() ? "Oper. Tymczasowa" : ""};
    parts.removeAll({});
    return parts.join("  ·  ");
}

/// What the server has found. One that is only begun is not yet wrong.
QString TEOpngE::Faults() const
{
    QStringList found;
    if (IsNew() && FEditing.HasPositions && FModule.Positions.GetDataSet()->IsEmpty())
        return {};
    for (const auto &[field, title] : {std::pair{"c_valid_err", "Błędy: "}, {"c_valid_msg", "Ostrzeżenia: "}})
        if (const QString text = FDocument[field]->AsString().trimmed(); !text.isEmpty())
            found += title + text;
    return found.join(u'\n');
}

void TEOpngE::AfterFormShow()
{
    TETradeHeader::AfterFormShow();
    connect(DS(), &TDataSource::DataChange, this, &TEOpngE::HeaderChanged, Qt::UniqueConnection);
    connect(&FVatRows, &TVatRows::TableChanged, this, [this] { FTakeSoon.start(0); });
    connect(FVatRows.GetDataSet(), &TDataSet::AfterPost, DS(), [this] { Q_EMIT DS()->DataChange(nullptr); });
    connect(FVatRows.GetDataSet(), &TDataSet::AfterPost, this, [this] { Later(this, [this] { SendVat(); }); });
    constexpr int tenSeconds = 10'000;
    FMessages.start(tenSeconds);
    BeginWork(!PositionRows().IsEmpty(), IsCorrectionDocument(*DataSet()));
    if (FModule.IsLeftBehind)
        Later(this, [this] { HoldTypingIn(*this, true); });
}

// What is typed goes to the server

void TEOpngE::HeaderChanged(const TField *field)
{
    if (!field || FTaking || !DataSet()->IsEditing())
        return;
    FChanged += field->FieldName().toLower();
    FTakeSoon.start(0);
}

void TEOpngE::TakeChanges()
{
    if (FTaking || IsReadOnly())
        return;
    // The next field is being typed already, or what follows from this one is still being asked for.
    if (View()->IsTyping() || SqlWork->GetConnection()->Busy() || QApplication::activeModalWidget() != this) {
        constexpr int untilItIsDone = 300;
        return FTakeSoon.start(untilItIsDone);
    }
    PostHeader();
}

/// What follows from it is read later: he types on in the table.
void TEOpngE::SendVat()
{
    if (FTaking || IsReadOnly() || !FVatRows.IsActive() || FVatRows.IsEditing())
        return;
    const QScopedValueRollback taking(FTaking, true);
    FHasSentVat |= FVatRows.ApplyTyped();
}

bool TEOpngE::PostHeader()
{
    if (!View()->TakeOver())
        return false;
    if (IsReadOnly())
        return true;
    const QSet<QString> changed = std::exchange(FChanged, {});
    bool hasTypedVat = std::exchange(FHasSentVat, false);
    {
        const QScopedValueRollback taking(FTaking, true);
        hasTypedVat |= FVatRows.ApplyTyped(); // before another rate, which they follow
        if (changed.contains("kurs"))
            TakeRate();
        if (changed.contains("kontrguid") && !TakeContractor())
            return false;
        FDocument.PostIfEditing();
    }
    if (hasTypedVat)
        ShowServersAnswer();
    else if (!changed.isEmpty())
        ShowAnswer(); // to the posted header
    return true;
}

void TEOpngE::ShowServersAnswer()
{
    {
        const QScopedValueRollback taking(FTaking, true);
        FDocument.RefreshAll();
    }
    ShowAnswer();
}

void TEOpngE::ShowAnswer()
{
    const QScopedValueRollback taking(FTaking, true);
    if (FVat)
        FVatRows.Load();
    View()->Refresh();
}

/// One who is refused leaves the document to the one before him.
bool TEOpngE::TakeContractor()
{
    FWasRefused = false;
    TDataSet &header = *DataSet();
    const QString document = FDocument.KeyValueAsString(), contractor = header["KontrGUID"]->AsString();
    const QString former = header["KontrGUID"]->OldValue().toString();
    const bool isAnother = !former.isEmpty() && former != contractor;
    // His blocked card has been told already, and has taken everything of the former one away.
    const bool isBlocked = contractor.isEmpty() && header["kontrsymbol"]->AsString().isEmpty();
    if (contractor.isEmpty() && !isBlocked)
        return true;
    const bool isCredit = IsPaidLater(header["sposobplatn"]->AsInteger());
    bool paysLater = isCredit;
    if (isBlocked || TShellOpngE::CheckNewKontrahent(document, contractor, FEditing.Kind.Kind, paysLater)) {
        header.Cancel();
        FWasRefused = true;
        View()->Refresh();
        return false;
    }
    if (paysLater != isCredit)
        FDocument.Set("sposobplatn", PaidAtOnce(header["sposobplatn"]->OldValue().toInt()));
    TDBPlacesKontrahent::ShowRemarks(contractor);
    FDocument.PostIfEditing();
    const bool takesPrices = AgreesToNewPrices(header, *FModule.Positions.GetDataSet(),
                                               isAnother ? "Przypisano kontrahenta lub się on zmienił" : "");
    FDocument.PostIfEditing();
    if (takesPrices) {
        TShellOpngE::Change({"CALL oppo_E_Let_Update('when.kontrguid.changed.from_opng_e', '', ?, '', '')", document});
        FModule.Positions.ReopenKeepGuid();
        FModule.Positions.AskForPrices();
        FDocument.RefreshAll(); // its sums have followed
    }
    return true;
}

/// From the positions, too: their prices are his.
void TEOpngE::ChooseContractor()
{
    QVariant contractor = FDocument["KontrGUID"]->Value();
    if (!TPlaces::Place(siKontrahent)->Choose(contractor, "Wybierz kontrahenta") ||
        contractor == FDocument["KontrGUID"]->Value())
        return;
    SetValue("KontrGUID", contractor);
    if (!TakeContractor())
        FWasRefused = false; // the positions are open already
}

/// Who has typed a rate and does not want new figures keeps the old one: the document has only one. That of its day is
/// no matter of choice.
void TEOpngE::TakeRate()
{
    const TDataSet &header = *DataSet();
    if (!header["tabela_kursow"]->AsString().isEmpty() || !FEditing.HasPositions ||
        FModule.Positions.GetDataSet()->IsEmpty() ||
        CompareValues(header["kurs"]->OldValue(), header["kurs"]->Value()) == 0 ||
        DBScreenApp->AskYesNo("Dokonano modyfikacji kursu!\nCzy chcesz przeliczyć pozycje ?\n\"Nie\" przywróci "
                              "poprzedni kurs."))
        return;
    FDocument.WriteUnheard([&] {
        for (const char *const field : {"kurs", "kurs_rozliczen", "tabela_kursow", "datawaluty"})
            FDocument.Set(field, header[field]->OldValue());
    });
}

/// Has the server do it, and shows what has become of the document.
void TEOpngE::Run(const QString &action, const QString &value, const QString &option)
{
    {
        const QScopedValueRollback taking(FTaking, true);
        FDocument.RefreshAll(TShellOpngE::LetCall(action, FDocument.KeyValueAsString(), value, option));
    }
    ShowAnswer();
}

/// Somebody may have taken the document over.
void TEOpngE::CheckMessages()
{
    enum { MustClose = 2 };
    if (FTaking || QApplication::activeModalWidget() != this || SqlWork->GetConnection()->Busy() ||
        !SqlWork->GetIntegerValue({"SELECT EXISTS (SELECT 1 FROM _ng_e_msg WHERE GUID = ? AND ID_Session IN ('', "
                                   "@SYSTEM.Client.Session.GUID))",
                                   FDocument.KeyValue()}))
        return;
    if (TShellOpngE::CheckEventMessages(FDocument.KeyValueAsString(), "ALL") == MustClose)
        CloseWith(mrCancel);
}

// Saving

bool TEOpngE::HasChanges() const
{
    return !IsReadOnly() && !FIsJustSaved && DataSet() && DataSet()->Active() && !DataSet()->IsEmpty() &&
           (FDocument.RecordValue("Need_Update") > 0 || DataSet()->Modified() || FVatRows.GetChangeCount() > 0 ||
            FHasSentVat || (View() && View()->IsTyping()));
}

bool TEOpngE::SaveDocument()
{
    TBufferSave save(FDocument);
    if (!save.Run()) {
        ShowAnswer(); // the checks may have changed it
        View()->LeadTo(IsCorrectionDocument(*DataSet())
                           ? RefusalAt(save.RefusedField(), *FModule.Corrections.GetDataSet(), "j_ilosc")
                           : RefusalAt(save.RefusedField(), PositionRows()));
        PositionRows().setProperty(PositionsToMend, save.ShortPositions());
        return false;
    }
    FIsJustSaved = true;
    Later(this, [this] {
        FIsJustSaved = false;
        if (isVisible())
            ShowServersAnswer();
    });
    return true;
}

/// The document's buffer goes with the window.
void TEOpngE::CancelUpdates()
{
    FDocument.CancelIfEditing();
}

// Commands

bool TEOpngE::TypePositions()
{
    const bool isCorrection = IsCorrectionDocument(*DataSet());
    {
        const QScopedValueRollback taking(FTaking, true);
        isCorrection ? ShowOppo_corrE(FModule) : ShowOppoE(FModule, [this] { ChooseContractor(); });
    }
    IsReadOnly() ? ShowServersAnswer() : Run("Post");
    return true;
}

void TEOpngE::PickFromOrders()
{
    if (!PostHeader() ||
        !DBScreenApp->AskYesNo("Dokument po podpięciu zamówień zostanie zapisany na serwerze! Czy kontynuować?") ||
        !PickOrderPositions(*DataSet()))
        return;
    Run("Post");
    ApplyUpdates();
}

void TEOpngE::EditVatTable()
{
    if (!PostHeader())
        return;
    EditNgEVatTable(*DataSet());
    ShowServersAnswer(); // what was saved or reckoned on the way stays, however the window was left
}

void TEOpngE::RecalcTotals()
{
    if (!PostHeader())
        return;
    if (!FVatRows.FollowsPositions || !FVatRows.IsTyped())
        return Run("Post");
    FVatRows.FollowPositionsAgain();
    ShowServersAnswer();
}

void TEOpngE::SetCurrency(int currency, bool converts)
{
    Run("ChangeWaluta", QString::number(currency), converts ? "1" : "");
}

void TEOpngE::SetSettlementCurrency(int currency)
{
    Run("ChangeWalutaRozliczen", QString::number(currency), "1");
}

void TEOpngE::ChangeWarehouse(bool issuing)
{
    if (PostHeader())
        FDocument.ChangeWarehouse(issuing), ShowServersAnswer();
}

void TEOpngE::ReadSettled()
{
    Run("refresh.real.to.e");
}

void TEOpngE::EditTrip()
{
    if (!PostHeader())
        return;
    if (IsNew() || HasChanges())
        return DBScreenApp->ShowWarning("Przed edycją wyjazdu zapisz dokument w bazie.");
    EditDispatchTrip(FDocument); // what was weighed is saved, whatever becomes of the trip
    ShowServersAnswer();
}

void TEOpngE::GiveNumber(const QString &field)
{
    Run("DrawNumber", field);
}

/// The part of the VAT on fuel or vehicles that cannot be deducted.
void TEOpngE::WorkOutVat(const QString &field)
{
    static const TSetting<TDecimal> firstShare("", "Rejestr_vat_struktura_pre_wspolczynnik", 100),
        secondShare("", "Rejestr_vat_struktura_wspolczynnik", 100);
    if (!PostHeader())
        return;
    const TDecimal vat = FDocument["vat"]->AsDecimal(), before = FDocument[field]->AsDecimal();
    const bool fromPositions = FEditing.HasPositions && !IsCorrectionDocument(*DataSet());
    const auto ofPositions = [&] {
        const TDataSet &rows = *FModule.Positions.GetDataSet();
        QList<TVatOfPosition> positions;
        for (int row = 0; row < rows.RecordCount(); ++row)
            positions += {rows.ValueAt(row, rows["wartvat"]).value<TDecimal>(),
                          rows.ValueAt(row, rows["odliczenieVAT"]).toInt()};
        return positions.isEmpty() ? vat : NonDeductibleVat(positions);
    };
    const auto byStructure = [&] {
        if (ServerWorksOutVatStructure())
            return SqlWork->GetFloatValue({"CALL kelt_vat_struktura('NALICZ', ?, ?, ?, ?, '', '', '')", field, vat,
                                           before, FDocument.KeyValueAsString()});
        return before != 0     ? PercentOfVat(PercentOfVat(before, firstShare()), secondShare())
               : fromPositions ? ofPositions()
                               : vat;
    };
    QStringList ways{"Nalicz strukturę"};
    ways += fromPositions ? QStringList{"Nalicz"}
                          : QStringList{"Wylicz 25 % vat", "Wylicz 50 % vat", "Wylicz 75 % vat", "Wylicz 100 % vat"};
    const int way = DBScreenApp->ChooseRadio("Wylicz", ways, 1);
    if (way < 0)
        return;
    SetValue(field, QVariant::fromValue(way == 0        ? byStructure()
                                        : fromPositions ? ofPositions()
                                                        : PercentOfVat(vat, way * 25)));
    PostHeader();
}

void TEOpngE::TakeDeliveryTerms()
{
    if (!DBScreenApp->AskYesNo("Czy mam ponownie pobrać wartości dla pola Warunki dostawy 2 ?"))
        return;
    const QString language = FDocument["lang_id"]->AsString();
    const QString usual = DeliveryTermsOnInvoices();
    SetValue("warunki_dostawy_2", usual.size() < 2 || language.isEmpty()
                                      ? usual
                                      : SettingsRegistry->ReadMemo(DeliveryTermsOnInvoices.Key + language, usual,
                                                                   DeliveryTermsOnInvoices.Path));
    PostHeader();
}
