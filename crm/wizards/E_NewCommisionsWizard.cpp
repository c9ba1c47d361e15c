#include "E_NewCommisionsWizard.h"

#include <QPlainTextEdit>

#include "C_PlanElements.h"
#include "C_WizardLists.h"
#include "E_CommisionsWizard.h"
#include "crm/events/C_CommisionLooks.h"
#include "crm/frames/FR_StartEndDuration.h"
#include "framework/data/JDB.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/persons/C_ChoiceOsoby.h"
#include "masterdata/persons/C_Osoby.h"
#include "masterdata/search/C_SearchHR.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"
#include "platform/data/TDataSource.h"
#include "platform/data/TSQLConnection.h"
#include "platform/forms/Later.h"
#include "platform/forms/TFormValue.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TViewSearch.h"

namespace {

/// What the pages show, and therefore outlives them.
struct TWizardRows
{
    TShellKindChoice FKinds, FSubKinds;
    TShellTemplateChoice FTemplates;
    TShellClientChoice FClients;
    TClientDataSet FElements;
    TDataSource FElementsSource;
};

/// The steps that settle a kind and its sub-kind.
class TEKindWizard : protected TWizardRows, public TECommisionsWizard
{
protected:
    TEKindWizard(const TKindSet &kinds, int proposed, bool asksSubKind = true);

    TGridList *NewList(TClientDataSetBrowseShell &rows);
    static bool HasChoice(const TClientDataSetBrowseShell &rows) { return rows.GetDataSet()->RecordCount() > 1; }
    virtual void KindChosen() {}
};

TEKindWizard::TEKindWizard(const TKindSet &kinds, int proposed, bool asksSubKind)
    : TECommisionsWizard("ENewCommisionsWizard", "Nowe zdarzenie ", "&Zapisz", Qt::ControlModifier)
{
    setMinimumSize(fontMetrics().averageCharWidth() * 140, fontMetrics().lineSpacing() * 32);
    FKinds.OpenKinds(kinds, proposed);
    if (!FKinds.HasRecords())
        throw EError("Do zdarzenia tego rodzaju nie można dodawać innych zdarzeń.");
    FSubKinds.OpenSubKinds(FKinds.Kind().Kind);

    const auto listOf = [this](TShellKindChoice &rows) {
        TGridList *const list = NewList(rows);
        list->Model()->OnGetCellParams = [&rows](TCellParams &cell) {
            if (cell.Field == rows["Nazwa"])
                cell.Icon = CommisionKindIcon(CommisionKindImageIndex(rows.Kind().Kind, rows.Kind().SubKind));
        };
        return Form{Control(list)};
    };
    const auto chosen = [this] {
        FSubKinds.OpenSubKinds(FKinds.Kind().Kind);
        KindChosen();
        return true;
    };
    AddPage({.Title = "Rodzaj tworzonego zdarzenia",
             .SubTitle = "Wybór rodzaju zdarzenia",
             .Form = listOf(FKinds),
             .Enabled = [this] { return HasChoice(FKinds); },
             .Next = chosen});
    AddPage({.Title = "Podrodzaj tworzonego zdarzenia",
             .SubTitle = "Wybór podrodzaju zdarzenia",
             .Form = listOf(FSubKinds),
             .Enabled = [=, this] { return asksSubKind && HasChoice(FSubKinds); },
             .Next = chosen});
}

TGridList *TEKindWizard::NewList(TClientDataSetBrowseShell &rows)
{
    auto *const list = new TGridList;
    list->SetDataSource(rows.DS());
    list->SetAutoFitColWidths(true);
    list->SetOption(dgIndicator, false);
    list->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    connect(list, &QAbstractItemView::doubleClicked, this, [this] { GoOn(); });
    return list;
}

class TEChangeKindWizard : public TEKindWizard
{
public:
    TEChangeKindWizard(const QString &key, int kind) : TEKindWizard(AllCommisionKinds(), kind), FKey(key)
    {
        setWindowTitle("Zmiana rodzaju zdarzenia");
        AddPage({.Title = "Zakończenie",
                 .SubTitle = "Czy chcesz zapisać dane ?",
                 .Form = Form{Text([this] { return FSubKinds["Nazwa"]->AsString(); }).Heading()}});
    }

protected:
    bool ApplyResult() override
    {
        TSaveScope save(*SqlWork->GetConnection());
        if (!SetCommisionKind(FKey, FSubKinds.Kind()))
            throw EError("Tego zdarzenia już nie ma.");
        if (FSubKinds.Kind().Kind == rzNote)
            SetCommisionStatus(FKey, csReported);
        SqlWork->ExecSQL({"UPDATE crm_usr_links SET w_terminarzu = 1 "
                          "WHERE commisionGUID = ? AND _Is_In_Calendar(?, poziom)",
                          FKey, FSubKinds.Kind().Kind});
        save.Commit();
        return true;
    }

private:
    const QString FKey;
};

class TENewCommisionsWizard : public TEKindWizard
{
public:
    /// A template has a kind of its own.
    TENewCommisionsWizard(TShlENewCommision &event, std::optional<TKindKey> fixed);

protected:
    void KindChosen() override;
    bool ApplyResult() override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    bool IsPlan() const { return FEvent.GetRodzaj() == rzPlan && FEvent.GetKind() != ContractKind; }
    bool HasSubTasks() const;
    bool AsksClient() const;
    int KindOfTimes() const;

    void AddTemplatePage();
    void AddSubTasksPage();
    void AddPlanPages();
    void AddElementsPage();
    void AddClientPage();
    void AddDataPages();
    void AddLastPage();

    void FillElements();
    void ProposeElements();
    QList<TNewElement> Elements();
    QString Template() const;
    void ProposeClient();
    QPlainTextEdit *Memo() const;
    void ChooseClient();
    bool TakeClient();
    void CheckNumber();
    void EditPersons();
    QString PersonsText();

    TShlENewCommision &FEvent;
    TGridList *FTemplateList = nullptr;
    std::optional<TKindKey> FKind;
    bool FNoSubTasks = true, FNoClient = false, FAskedPersons = false;
    QString FSubTasks, FDescribed;
    int FPlanType = ptProject, FElementCount = 1;
    QDate FWeek = QDate::currentDate();
    QStringList FProposedElements, FSourceOfPersons;
    std::optional<QString> FTemplateOfClient; // when one was proposed last
    std::optional<std::pair<bool, QString>> FProposedClient;
};

TENewCommisionsWizard::TENewCommisionsWizard(TShlENewCommision &event, std::optional<TKindKey> fixed)
    : TEKindWizard(fixed ? TKindSet{fixed->Kind} : event.Init.AllowedKinds, event.Init.Kind, !fixed), FEvent(event)
{
    if (fixed)
        FSubKinds.Locate("PodRodzaj", fixed->SubKind);
    if (!event.Init.ParentGUID.isEmpty())
        FSubTasks = event["Opis"]->AsString();
    KindChosen();
    AddTemplatePage();
    AddSubTasksPage();
    AddPlanPages();
    AddElementsPage();
    AddClientPage();
    AddDataPages();
    AddLastPage();
}

void TENewCommisionsWizard::KindChosen()
{
    if (std::exchange(FKind, FSubKinds.Kind()) == FSubKinds.Kind())
        return;
    FEvent.SetKind(*FKind);
    FTemplates.OpenKind(*FKind);
}

void TENewCommisionsWizard::AddTemplatePage()
{
    FTemplateList = NewList(FTemplates);
    FTemplateList->installEventFilter(this);
    FTemplateList->Model()->OnGetCellParams = [this](TCellParams &cell) {
        cell.Bold = FTemplates["GUID"]->AsString() == ".";
    };
    AddPage({.Title = "Szablon tworzonego zdarzenia",
             .SubTitle = "Wybór szblonu zdarzenia",
             .Form = Form{Control(FTemplateList), Text("Szablony wybiera się strzałkami. Kto od razu pisze, tworzy "
                                                       "zdarzenie bez szablonu.")},
             .Enabled = [this] { return FEvent.Init.SzablonGUID.isEmpty() && HasChoice(FTemplates); }});
}

/// Whoever types before he has gone to a template writes the event itself, as where there are none.
bool TENewCommisionsWizard::eventFilter(QObject *watched, QEvent *event)
{
    const auto *const key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event) : nullptr;
    const bool writes = watched == FTemplateList && key && UseOf(*key) == kuText && key->key() != Qt::Key_Space &&
                        !key->modifiers().testAnyFlags(Qt::ControlModifier | Qt::AltModifier) &&
                        FTemplates["GUID"]->AsString() == ".";
    if (writes)
        GoOn();
    if (!writes || focusWidget() == watched)
        return TEKindWizard::eventFilter(watched, event);
    QCoreApplication::sendEvent(focusWidget(), event);
    return true;
}

QString TENewCommisionsWizard::Template() const
{
    const QString &given = FEvent.Init.SzablonGUID;
    return given.isEmpty() ? FTemplates.KeyValueAsString() : given;
}

// What it is divided into

bool TENewCommisionsWizard::HasSubTasks() const
{
    return (FEvent.GetRodzaj() == rzRequest || FEvent.GetRodzaj() == rzConclusion) && !FEvent.Init.AsNote;
}

void TENewCommisionsWizard::AddSubTasksPage()
{
    AddPage({.Title = "Zdarzenia podległe",
             .SubTitle = "Kolejne podzadania rozdziel średnikami.",
             .Form = Form{Input(FNoSubTasks, "Nie kreuj podzadań"),
                          Input(FSubTasks).Lines(10).Wide().Enabled([this] { return !FNoSubTasks; })},
             .Enabled = [this] { return HasSubTasks(); },
             .Next =
                 [this] {
                     FEvent.EditIfNeeded();
                     // Who comes here once more may have written a description meanwhile.
                     if (!FNoSubTasks && !FSubTasks.isEmpty() && std::exchange(FDescribed, FSubTasks) != FSubTasks)
                         FEvent["Opis"]->SetValue(FSubTasks);
                     return true;
                 }});
}

void TENewCommisionsWizard::AddPlanPages()
{
    TChoices types;
    for (const QString &name : PlanTypeNames)
        types += {int(types.size()), name, {}};
    AddPage({.Title = "Struktura planu",
             .SubTitle = "Struktura planu (przedsięwzięcia) - wybierz rodzaj planu...",
             .Form = Form{Input(FPlanType).Choices(types).As(ekList)},
             .Enabled = [this] { return IsPlan(); }});
    const auto isWeek = [this] { return FPlanType == ptWeek; };
    AddPage({.Title = "Struktura planu (przedsięwzięcia)",
             .SubTitle = "Ile elementów zawiera Twoje przedsięwzięcie?",
             .Form = Form{Input(FElementCount, "Podaj liczbę elementów:").Range(1, 200).Visible(std::not_fn(isWeek)),
                          Input(FWeek, "Tydzień, w którym wypada:").Required().Visible(isWeek)},
             .Enabled = [this] { return IsPlan() && FPlanType >= ptMultiple; }});
}

void TENewCommisionsWizard::AddElementsPage()
{
    CreateDataSetField<TStringField>(&FElements, "Temat")->SetSize(255);
    CreateDataSetField<TStringField>(&FElements, "Opis")->SetSize(1000);
    CreateDataSetField<TIntegerField>(&FElements, "Dzien");
    FElements.CreateDataSet();
    FElementsSource.SetDataSet(&FElements);
    const auto remove = [this] {
        FElements.Cancel();
        if (!FElements.IsEmpty())
            FElements.Delete();
    };
    AddPage({.Title = "Lista elementów planu (etapy)",
             .Form = Form{Grid(&FElementsSource, {Field("Temat", "Temat").Width(36), Field("Opis", "Opis").Width(44)}),
                          Row{Button("&Przywróć w liście wartości domyślne", [this] { FillElements(); }),
                              Button("Usuń element", remove)}},
             .Enabled = [this] { return IsPlan(); },
             .Enter =
                 [this] {
                     if (FProposedElements != DefaultPlanElements(TPlanType(FPlanType), FElementCount, FWeek))
                         ProposeElements();
                     FElements.First(); // where he began the first time, too
                     for (TDBGridMT *const table : findChildren<TDBGridMT *>())
                         if (table->DataSet() == &FElements)
                             table->FocusFieldColumn("Temat");
                 }});
}

void TENewCommisionsWizard::FillElements()
{
    FProposedElements = DefaultPlanElements(TPlanType(FPlanType), FElementCount, FWeek);
    FElements.Cancel();
    FElements.EmptyDataSet();
    for (int day = 0; const QString &topic : std::as_const(FProposedElements)) {
        FElements.Append();
        FElements["Temat"]->SetValue(topic);
        if (FPlanType == ptWeek)
            FElements["Dzien"]->SetValue(day++);
        FElements.Post();
    }
    FElements.First();
    if (FPlanType != ptWeek)
        return;
    const QDate monday = MondayOfPlan(FWeek);
    FEvent.SetTimes({monday, {8, 0}}, {monday.addDays(4), {16, 0}});
}

/// What somebody has typed stays, where it stood; a proposed topic may name another day now.
void TENewCommisionsWizard::ProposeElements()
{
    QMap<int, QVariantList> typed;
    int row = 0;
    ReadEachRow(FElements, [&] {
        ++row;
        const QString topic = FElements["Temat"]->AsString(), text = FElements["Opis"]->AsString();
        if (const bool isTyped = !FProposedElements.contains(topic); isTyped || !text.isEmpty())
            typed[row] = {topic, text, isTyped};
    });
    FillElements();
    for (const auto &[place, values] : typed.asKeyValueRange()) {
        const bool isProposed = place <= FElements.RecordCount();
        if (isProposed) {
            FElements.SetRecNo(place);
            FElements.Edit();
        } else
            FElements.Append();
        if (!isProposed || values[2].toBool())
            FElements["Temat"]->SetValue(values[0]);
        FElements["Opis"]->SetValue(values[1]);
        FElements.Post();
    }
}

QList<TNewElement> TENewCommisionsWizard::Elements()
{
    QList<TNewElement> elements;
    if (HasSubTasks() && !FNoSubTasks)
        for (const QString &task : SubTasksOf(FSubTasks))
            elements += {task, task};
    if (IsPlan())
        ReadEachRow(FElements, [&] {
            if (const QString topic = FElements["Temat"]->AsString().trimmed(); !topic.isEmpty())
                elements += {topic, FElements["Opis"]->AsString(),
                             FElements["Dzien"]->IsNull() ? std::optional<int>() : FElements["Dzien"]->AsInteger()};
        });
    return elements;
}

// Whom it concerns

bool TENewCommisionsWizard::AsksClient() const
{
    return FSubKinds["IsKontrah"]->AsInteger() > 0 && !(FEvent.Init.NoParent && !FEvent.Init.ParentGUID.isEmpty());
}

/// Until the program ends: nobody's first meeting of the day is with yesterday's client.
static QString LastClient;

/// The caller's, else that of the template or the parent, else the one chosen last here. Whom somebody has chosen
/// stays.
void TENewCommisionsWizard::ProposeClient()
{
    const auto shown = [this] { return std::pair(FNoClient, FClients.KeyValueAsString()); };
    if (std::exchange(FTemplateOfClient, Template()) == Template() || (FProposedClient && FProposedClient != shown()))
        return;
    const TInitCommsFlags &init = FEvent.Init;
    FClients.Reopen();
    FClients.LocateKey(LastClient);
    FNoClient = !init.ParentGUID.isEmpty();
    for (const QString &client :
         {init.KontrGUID, GetCommisionContractor(Template()), GetCommisionContractor(init.ParentGUID)})
        if (!client.isEmpty()) {
            FNoClient = !FClients.Offer(client);
            break;
        }
    FProposedClient = shown();
}

void TENewCommisionsWizard::AddClientPage()
{
    const auto hasClient = [this] { return !FNoClient; };
    TGridList *const list = NewList(FClients);
    // What is typed may be one for whom nobody stands yet, whose symbol another one's begins with.
    auto *const search = list->findChild<TViewSearch *>();
    search->OnBegin = [this, begin = search->OnBegin](const QString &text) {
        FClients.OfferTyped(text);
        return begin(text);
    };
    new TActionCore(this, {.Key = "Ctrl+K",
                           .Execute = [this] { ChooseClient(); },
                           .Enabled = [this, list] { return list->isVisible() || Memo(); }});
    AddPage({.Title = "Wybór kontrahenta",
             .SubTitle = "Lista klientów reprezentowanych w CRM",
             .Form = Form{Control(list).Visible(hasClient), Input(FNoClient, "  (bez klienta)").OnChange([this, list] {
                              Later(list, [this, list] { FNoClient ? void() : list->setFocus(); }); // he looks for one
                          }),
                          Column{Text("Jeśli nie ma na liście interesującego Cię kontrahenta to poszukaj go w teczce "
                                      "kontrahentów, a system sam dołączy go do CRM (Ctrl+K) >>"),
                                 Button("Wybór kontrahenta", [this] { ChooseClient(); })}
                              .Visible(hasClient)},
             .Enabled = [this] { return AsksClient(); },
             .Enter = [this] { ProposeClient(); },
             .Next = [this] { return TakeClient(); }});
}

/// The text field that the user writes in.
QPlainTextEdit *TENewCommisionsWizard::Memo() const
{
    auto *const memo = qobject_cast<QPlainTextEdit *>(focusWidget());
    return memo && !memo->isReadOnly() ? memo : nullptr;
}

/// Whoever is chosen while the description is written is named there too.
void TENewCommisionsWizard::ChooseClient()
{
    QPlainTextEdit *const memo = Memo();
    QString key = FClients.KeyValueAsString();
    if (!ChooseContractorRepresentative(key))
        return;
    FClients.Reopen();
    if (!FClients.LocateKey(key) || !memo)
        return;
    TakeClient();
    memo->insertPlainText("»" + FClients["Nazwa"]->AsString() + "«");
}

bool TENewCommisionsWizard::TakeClient()
{
    FEvent.AsksContractor = AsksClient();
    const bool isGiven = !FEvent.AsksContractor && !FEvent.Init.KontrGUID.isEmpty();
    if (isGiven) // what is made in his folder is his
        ProposeClient();
    const bool chosen = (FEvent.AsksContractor || isGiven) && !FNoClient && FClients.HasRecords();
    const QString client = chosen ? FClients.KeyValueAsString() : QString();
    if (const QString former = std::exchange(FEvent.Contractor, client); former != client)
        FAskedPersons &= !FEvent.DropPersonsOf(former); // for the new one he is asked once more
    FEvent.ContractorPerson = chosen ? FClients["Osoba"]->AsString() : QString();
    if (chosen && FEvent.GetPodRodzaj() == 1 && FClients["Blokujsprzedaz"]->AsInteger() == 1)
        DBScreenApp->ShowMessage(QString("Kontrahent: %1\nSymbol: \"%2\"\nMa zablokowaną sprzedaż w systemie!\nW celu "
                                         "umożliwienia sprzedaży należy zdjąć blokadę w karcie tego kontrahenta.")
                                     .arg(FClients["Nazwa"]->AsString(), FClients["Symbol"]->AsString()));
    return true;
}

void TENewCommisionsWizard::EditPersons()
{
    FAskedPersons = true;
    TChoiceOsoby choice;
    choice.AddStandardLevels();
    FEvent.Persons.LoadChoiceOsoby(choice);
    if (ChoosePersons(choice))
        FEvent.Persons.ApplyChoiceOsoby(choice);
}

QString TENewCommisionsWizard::PersonsText()
{
    QStringList lines;
    if (!FEvent.Contractor.isEmpty())
        lines += "Kontrahent: " + FClients["Nazwa"]->AsString();
    for (int level = plResponsible; level < PersonLevelCount; ++level) {
        QStringList names;
        for (const QString &person : FEvent.Persons.PersonsOf(level))
            names += GetPersonInfo(person).value_or(TPersonInfo()).FullName.trimmed();
        if (!names.isEmpty())
            lines += FEvent.Persons.GetLevelName(level) + ": " + names.join(", ");
    }
    return lines.join(u'\n');
}

// The event itself

void TENewCommisionsWizard::CheckNumber()
{
    if (FEvent.CostOrder())
        CheckOrderNumber(FEvent["nrwewn"]->AsString().trimmed(), "nrwewn");
}

/// The card of working time shows its day alone, so its hours are asked for here, as those of a task.
int TENewCommisionsWizard::KindOfTimes() const
{
    return FEvent.GetRodzaj() == rzWorkTime ? rzTask : FEvent.GetRodzaj();
}

void TENewCommisionsWizard::AddDataPages()
{
    const auto hasTopic = [this] { return !FEvent.IsNote(); };
    const auto enter = [this] {
        if (!AsksClient())
            TakeClient();
        FEvent.UseTemplate(Template());
    };
    const auto leave = [this] {
        FEvent.PostIfEditing();
        CheckNumber();
        // Who was taken off the list stays off it when the user only turns back and forth.
        const QStringList source{FTemplates.KeyValueAsString(), FEvent.Contractor};
        if (std::exchange(FSourceOfPersons, source) != source)
            FEvent.AddDefaultPersons();
        if (!FAskedPersons)
            EditPersons();
        return true;
    };
    AddPage({.Title = "Dane początkowe",
             .SubTitle = "Wprowadź dane dotyczące zdarzenia...",
             .Form = Form{Text([this] { return FSubKinds["Nazwa"]->AsString(); }).Heading(),
                          Field("Temat", "Temat:").Wide().Required().Visible(hasTopic),
                          Field("nrwewn", "Nr wewn.:").MaxLength(30).Visible([this] { return FEvent.CostOrder(); }),
                          TFRStartEndDuration(TFRStartEndDuration::trPlanned, [this] { return KindOfTimes(); })
                              .Visible(hasTopic),
                          Field("Opis", "Opis:").Lines(6).Wide().Hint("Ctrl+K wstawia nazwę kontrahenta")},
             .Source = ValuesOf(FEvent.DS()),
             .Enter = enter,
             .Next = leave});
    AddPage({.Title = "Wybór waluty",
             .SubTitle = "Oferta - wybierz walutę war.handlowych",
             .Form = Form{Lookup("waluta", "Wybierz walutę", Lookups::Currencies)},
             .Source = ValuesOf(FEvent.DS()),
             .Enabled = [this] { return FEvent.GetKind() == OfferKind; }});
}

void TENewCommisionsWizard::AddLastPage()
{
    const auto hasTopic = [this] { return !FEvent.IsNote(); };
    const auto hasDuration = [this] { return TTimeControls::OfKind(KindOfTimes()).Duration; };
    AddPage({.Title = "Zakończenie",
             .SubTitle = "Zakończenie kreowania",
             .Form = Form{Group{"Właściwości", Shown("Temat", "Temat:").Wide().Visible(hasTopic),
                                Field("Opis", "Opis:").Lines(5).Wide().ReadOnly(),
                                Row{Shown("StartTime", "Rozpoczęcie:").Format("yyyy-mm-dd hh:nn"),
                                    Shown("Duration", "Trwa przez:").Visible(hasDuration)}
                                    .Visible(hasTopic)},
                          Group{"Osoby", Text([this] { return FAskedPersons ? PersonsText() : QString(); }).Lines(4),
                                Button("Dodaj osoby...", [this] { EditPersons(); })},
                          Text("Czy chcesz zapisać dane ?        ").Heading()},
             .Source = ValuesOf(FEvent.DS())});
}

bool TENewCommisionsWizard::ApplyResult()
{
    CheckNumber(); // a colleague may have been faster
    FEvent.Elements = Elements();
    if (!FEvent.Save())
        return false;
    if (FEvent.AsksContractor && !FEvent.Contractor.isEmpty())
        LastClient = FEvent.Contractor;
    return true;
}

} // namespace

/// Whoever keeps contracts and orders also makes what belongs to them.
static bool MayMake(const TKindKey &kind)
{
    const int level = User->GetLevel(ContractsRight);
    return (!IsCostOrderKind(kind) && level >= rlCreate) ||
           CheckOperation(roNew, User->GetLevel(RightOfKind(kind)), RightOfKind(kind));
}

QString ExecuteNewCommisionsWizard(const TInitCommsFlags &init)
{
    if (User->GetUserGUID().isEmpty()) {
        DBScreenApp->ShowError("Nie jesteś użytkownikiem systemu CRM, twój identyfikator nie jest zarejestrowany!\n"
                               "Aby móc korzystać z modułu CRM poproś administratora by na Twojej karcie (kartoteka "
                               "osób) przypisał Ci twój aktualny \"login\".");
        return {};
    }
    const QVariantList fixed =
        SqlWork->GetRowValues({"SELECT Rodzaj, PodRodzaj FROM crm_commisions WHERE GUID = ?", init.SzablonGUID});
    std::optional<TKindKey> kind;
    if (!fixed.isEmpty())
        kind = TKindKey{fixed[0].toInt(), fixed[1].toInt()};
    const bool isOrder = init.AllowedKinds == TKindSet{rzOrder};
    if (!MayMake(kind.value_or(isOrder ? OrderKind : TKindKey{rzTask, 0})))
        return {};
    TShlENewCommision event(init);
    TENewCommisionsWizard wizard(event, kind);
    return wizard.Execute() ? event.GetKeyValue() : QString();
}

bool ExecuteCommisionKindWizard(const QString &key, int kind)
{
    return !key.isEmpty() && CheckCommisionAccessWithMessage(key) && TEChangeKindWizard(key, kind).Execute();
}
