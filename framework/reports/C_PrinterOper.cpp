#include "C_PrinterOper.h"

#include "framework/data/JDB.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/props/JClasses.h"
#include "framework/props/TOvraReg.h"
#include "platform/data/EachRow.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TDBGridMT.h"
#include "platform/reports/ReportPrinting.h"

// A line for each operation: its name, the printer's place in the list of printers, the printer's name. The place is
// written for older programs; lists of printers change, names stay.
static const QString DefaultPrinter = QStringLiteral("Domyślna");

static TOvraReg Store()
{
    return TOvraReg(QStringLiteral("PRINTERS\\OPERACJE"));
}

QList<TOperationPrinter> ReadPrintersInReg()
{
    QList<TOperationPrinter> printers;
    static const QRegularExpression lines(QStringLiteral("[\\r\\n]+"));
    for (const QString &line : Store().ReadString("SL").split(lines, Qt::SkipEmptyParts)) {
        const QString name = line.section(u';', 2);
        printers += {line.section(u';', 0, 0), name == DefaultPrinter ? QString() : name};
    }
    return printers;
}

void WritePrintersInReg(const QList<TOperationPrinter> &printers)
{
    QStringList names;
    for (const TPrinter &printer : ListPrinters())
        names += printer.Name;
    QStringList lines;
    for (const TOperationPrinter &one : printers)
        lines += QStringLiteral("%1;%2;%3")
                     .arg(QString(one.Operation).remove(u';'))
                     .arg(names.indexOf(one.Printer))
                     .arg(one.Printer.isEmpty() ? DefaultPrinter : one.Printer);
    Store().WriteString("SL", lines.join(u'\n'));
}

/// The last line of an operation counts. One that is asked for the first time appears in the list, to be set there.
QString GetOperationPrinter(const QString &operation)
{
    QList<TOperationPrinter> printers = ReadPrintersInReg();
    for (auto one = printers.crbegin(); one != printers.crend(); ++one) {
        if (one->Operation == operation)
            return one->Printer;
    }
    printers += {operation, {}};
    WritePrintersInReg(printers);
    return {};
}

namespace {

/// What the printer says of itself, a line for each ability.
QStringList AbilitiesOf(const TPrinter &printer)
{
    const TPrinterAbilities abilities = PrinterAbilities(printer.Name);
    QStringList lines{"Port: " + printer.Port,
                      "Urządzenie: " + printer.Name,
                      "Sterownik: " + printer.Driver,
                      "Stan: " + printer.State,
                      QString("Druk dupleksowy: ") + (abilities.Duplex ? "TAK" : "nie"),
                      "Max. liczba kopii: " + QString::number(abilities.MaxCopies)};
    const auto add = [&](const char *heading, const QStringList &items) {
        if (!items.isEmpty())
            lines << QString() << QString::fromUtf8(heading) << items;
    };
    add("NAZWY POJEMNIKÓW", abilities.Bins);
    add("KONFIGURACJA ROZDZIELCZOŚCI", abilities.Resolutions);
    return lines;
}

/// The operations and the printer of each.
class TEPrintersOper : public TEOkCancelDlg
{
public:
    TEPrintersOper() : TEOkCancelDlg(QStringLiteral("Edycja drukarek...")), FPrinters(ListPrinters())
    {
        CreateDataSetField<TStringField>(&FRows, "Opis");
        CreateDataSetField<TStringField>(&FRows, "Nazwa");
        FRows.CreateDataSet();
        for (const TOperationPrinter &one : ReadPrintersInReg()) {
            FRows.Append();
            FRows["Opis"]->SetValue(one.Operation);
            FRows["Nazwa"]->SetValue(one.Printer);
            FRows.Post();
        }
        FRows.First();
        FSource.SetDataSet(&FRows);

        TChoices choices{{QString(), DefaultPrinter, {}}};
        for (const TPrinter &printer : FPrinters)
            choices += {printer.Name, printer.Name, {}};
        SetForm(Form{
            Grid(&FSource, {Field("Opis", "Rodzaj wydruku").Width(30).Required(),
                            Field("Nazwa", "Drukarka").Width(35).Choices(choices)}),
        });
        AddSideButton(
            QStringLiteral("&Nowy"), [this] { Add(); }, "list-add");
        AddSideButton(
            QStringLiteral("&Możliwości drukarki..."), [this] { ShowAbilities(); }, "printer");
    }

private:
    bool ApplyResult() override
    {
        QList<TOperationPrinter> printers;
        ReadEachRow(FRows, [&] { printers += {FRows["Opis"]->AsString(), FRows["Nazwa"]->AsString()}; });
        WritePrintersInReg(printers);
        return true;
    }

    /// The new printer's name can be typed at once.
    void Add()
    {
        FRows.Append();
        auto *const grid = findChild<TDBGridMT *>();
        grid->setCurrentIndex(grid->model()->index(grid->currentIndex().row(), 0));
        grid->setFocus();
    }

    void ShowAbilities()
    {
        const QString name = FRows["Nazwa"]->AsString();
        for (const TPrinter &printer : FPrinters) {
            if (name.isEmpty() ? printer.IsDefault : printer.Name == name)
                return DBScreenApp->ShowStrings(printer.Name, AbilitiesOf(printer));
        }
        DBScreenApp->ShowWarning(name.isEmpty() ? QStringLiteral("Nie ma drukarki domyślnej.")
                                                : QString("Drukarka: %1 nie została znaleziona").arg(name));
    }

    const QList<TPrinter> FPrinters;
    TClientDataSet FRows;
    TDataSource FSource;
};

} // namespace

bool EditPrintersOper()
{
    return TEPrintersOper().Execute();
}
