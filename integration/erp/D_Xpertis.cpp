#include "D_Xpertis.h"

#include "framework/data/SqlWork.h"
#include "framework/forms/TFProgressWizard.h"
#include "framework/props/TSetting.h"
#include "integration/outside/C_OutsideDatabase.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TApplication.h"

static const TSetting<QString> Source("Xpertis", "ODBC", "XPERTIS");
static const TSetting<QString> MaterialsProcedure("Xpertis", "Procedura_materialow", "mtech@verolan");
static const TSetting<QString> PlanProcedure("Xpertis", "Procedura_godzin_planu", "mhour@verolan");
static const TSetting<QString> HoursProcedure("Xpertis", "Procedura_godzin_wykonanych", "add_qgt@verolan");

struct TDXpertis::TKind
{
    const char *Routine; // on our server: it knows what is to be sent, and how far each row is
    const char *Caption, *Title, *Nothing;
    std::function<bool(const TDataSet &row)> SendRow; // false: refused
    const char *ForAll = "";

    TSqlText Step(const char *action, const QString &caseGUID, const QVariant &row = "", const QString &call = "",
                  const QString &answer = "") const
    {
        return "CALL " + TSqlText(Routine) +
               TSqlText("(?, ?, ?, ?, ?)", QString(action), caseGUID, row.toString(), call, answer);
    }
};

TDXpertis::TDXpertis() : FErp(std::make_unique<TOutsideDatabase>(Source())) {}

TDXpertis::~TDXpertis() = default;

bool TDXpertis::IsUsed()
{
    return !Source().isEmpty();
}

void TDXpertis::SendMaterials(const QString &caseGUID)
{
    TKind kind{.Routine = "xpertis_out_materialy",
               .Caption = "Wysyłanie zapotrzebowania materiałowego...",
               .Title = "Dokumentacja konstrukcyjna",
               .Nothing = "Dokumentacja konstrukcyjna tego zlecenia nie uległa zmianie. Brak danych do wysyłki."};
    kind.SendRow = [&](const TDataSet &row) {
        return Call(kind, row["ID"]->Value(), {}, MaterialsProcedure(),
                    {row["xpertis_Nr_Zlec"]->Value(), row["xpertis_Asortyment"]->Value(),
                     row["xpertis_gatunek"]->Value(), row["xpertis_Indeks"]->Value(), row["xpertis_Nazwa"]->Value(),
                     row["xpertis_Jednostka"]->Value(), row["xpertis_Ilosc"]->Value(), row["xpertis_Uwagi"]->Value()});
    };
    Send(kind, caseGUID);
}

void TDXpertis::SendHours(const QString &caseGUID)
{
    TKind kind{.Routine = "xpertis_out_krz_wyst",
               .Caption = "Wysyłka godzin KRZ...",
               .Title = "Karty realizacji pracy",
               .Nothing = "Nie realizowano godzin KRZ tego zlecenia. Brak danych do wysłania",
               .ForAll = caseGUID.isEmpty() ? ".for.all.zlec" : ""};
    kind.SendRow = [&](const TDataSet &row) {
        const QVariant order = row["xpertis_Nr_Zlec"]->Value(), card = row["xpertis_Symbol_Karty"]->Value(),
                       operation = row["xpertis_Pozycja_oper"]->Value(),
                       centre = row["xpertis_Stanowisko_Pracy"]->Value();
        return (row["plan_przyjety"]->AsBoolean() ||
                Call(kind, row["ID"]->Value(), "plan", PlanProcedure(),
                     {order, card, operation, centre, row["xpertis_Liczba_Godzin"]->Value()})) &&
               Call(kind, row["ID"]->Value(), {}, HoursProcedure(),
                    {row["xpertis_Data"]->AsDate().toString(Qt::ISODate), order, centre, card, operation,
                     row["xpertis_Liczba_Godzin_zreal"]->Value()});
    };
    Send(kind, caseGUID);
}

void TDXpertis::Send(const TKind &kind, const QString &caseGUID)
{
    const auto end =
        qScopeGuard([&] { TApplication::Safely([&] { SqlWork->ExecSQL(kind.Step("sending.end", caseGUID)); }); });
    DecideUnanswered(kind, caseGUID);
    const QByteArray prepare = QByteArray("prepare") + kind.ForAll, select = QByteArray("sending.select") + kind.ForAll;
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL(kind.Step(prepare, caseGUID));
    save.Commit();
    const auto rows = SqlWork->OpenQuery(kind.Step(select, caseGUID));
    if (rows->IsEmpty())
        return DBScreenApp->ShowInfo(kind.Nothing);

    TFProgressWizard &progress = ProgressWizard();
    progress.Start(kind.Caption, kind.Title, rows->RecordCount(), true);
    const auto close = qScopeGuard([&] { progress.Close(); });
    int accepted = 0;
    const auto result = [&] { return QString("Wysłano %1 zmian.").arg(accepted); };
    try {
        FErp->Cancelled = [] { return ProgressWizard().Cancelled(); };
        FErp->Open();
        SendRows(kind, *rows, accepted);
        progress.FinishInfo(result());
    } catch (const EAbort &) {
        progress.FinishInfo(result());
    } catch (const EError &error) {
        progress.AddLine(result());
        progress.FinishError("Wysłanie nie powiodło się: " + error.Message());
    }
}

/// A program that died while it waited, or a broken connection, leaves a call of which only Xpertis knows.
void TDXpertis::DecideUnanswered(const TKind &kind, const QString &caseGUID)
{
    const auto rows = SqlWork->OpenQuery(kind.Step("sending.select.unanswered", caseGUID));
    for (; !rows->Eof(); rows->Next()) {
        const TModalResult answer = DBScreenApp->MessageBoxKind(
            "Czy Xpertis ma tę pozycję?",
            (*rows)["opis"]->AsString() +
                "\n\nWysłano ją, ale odpowiedź nie nadeszła. Sprawdź w Xpertis, zanim odpowiesz.\n"
                "Tak: nie zostanie wysłana ponownie. Nie: zostanie wysłana teraz. Anuluj: program zapyta następnym "
                "razem.",
            mkYesNoCancel);
        if (answer != mrCancel)
            SqlWork->ExecSQL(
                kind.Step("sending.decide", caseGUID, (*rows)["ID"]->Value(), {}, answer == mrYes ? "" : "ERR"));
    }
}

void TDXpertis::SendRows(const TKind &kind, const TDataSet &rows, int &accepted)
{
    TFProgressWizard &progress = ProgressWizard();
    const int count = rows.RecordCount();
    for (int row = 0; row < count && !progress.Cancelled(); ++row) {
        progress.SetProgressText(QString("Pozycja %1 z %2").arg(row + 1).arg(count));
        progress.StepBy(1);
        rows.ReadRow(row, [&] { accepted += kind.SendRow(rows); });
    }
}

/// A name from the settings becomes part of a call: it is one, with whatever links or quotes the outside server wants.
static QString CheckedProcedure(const QString &name)
{
    static const QRegularExpression one(
        R"(^(?:[\w$#]+|`[^`]+`|"[^"]+"|\[[^\]]+\])(?:[.@](?:[\w$#]+|`[^`]+`|"[^"]+"))*$)",
        QRegularExpression::UseUnicodePropertiesOption);
    if (!one.match(name).hasMatch())
        throw EError(QString("Ustawienie Xpertis: \"%1\" nie jest nazwą procedury.").arg(name));
    return name;
}

/// Texts are bound. Numbers stand in the call, because the outside server would read a text by its own country's rules.
bool TDXpertis::Call(const TKind &kind, const QVariant &row, const QString &step, const QString &procedure,
                     const QVariantList &values)
{
    QStringList arguments, given;
    QVariantList texts;
    for (const QVariant &value : values)
        if (value.typeId() == qMetaTypeId<TDecimal>()) {
            given += arguments.emplaceBack(value.value<TDecimal>().Trimmed().ToString());
        } else {
            arguments += "?";
            texts += given.emplaceBack(value.toString());
        }
    const QString call = QString("CALL %1(%2);").arg(CheckedProcedure(procedure), arguments.join(", "));

    SqlWork->ExecSQL(kind.Step("sending.update.one.before.send", {}, row, step));
    // A call that is broken off leaves a doubt, so it gets time to end by itself.
    QElapsedTimer since;
    since.start();
    FErp->Cancelled = [since] { return since.hasExpired(15000) && ProgressWizard().Cancelled(); };
    QString refusal;
    bool accepted = false;
    try {
        TOutsideRows answer = FErp->Query(call, texts);
        if (!answer.next() || !answer.record().contains("wynik"))
            throw EError("Xpertis nie podał wyniku.");
        accepted = answer.value("wynik").toString().trimmed() != "ERR";
        refusal = accepted ? QString() : answer.value("opis").toString();
    } catch (const EOutsideNotBegun &) {
        SqlWork->ExecSQL(kind.Step("sending.update.one.after.send", {}, row, step, "ERR"));
        throw;
    } catch (const EError &error) {
        throw EError(error.Message() + "\nNie wiadomo, czy Xpertis przyjął tę pozycję. Przed następną wysyłką program "
                                       "zapyta, czy ona tam jest.");
    }
    SqlWork->ExecSQL(kind.Step("sending.update.one.after.send", {}, row, step, accepted ? "" : "ERR"));
    if (!accepted)
        ProgressWizard().AddError((refusal.isEmpty() ? "Xpertis odrzucił pozycję bez podania przyczyny." : refusal) +
                                  u'\n' + given.join(", "));
    return accepted;
}
