#include "C_OrderProgram.h"

#include <QSaveFile>
#include <QStringEncoder>

#include "framework/data/SqlWork.h"
#include "framework/props/TSetting.h"
#include "platform/data/EError.h"

static const TSetting<QString> OrdersDatabase("System", "Nazwa bazy danych zamowien", "");
static const TSetting<QString> OrdersServer("System", "Adres IP bazy zamowien", "");
static const TSetting<QString> OrdersMailServer("System", "Serwer SMTP zamowien", "");
static const TSetting<QString> OrdersFirstPassword("System", "Haslo programu zamowien", "kestra");

void WriteOrderProgramSettings(const QString &contractorGUID, const QString &fileName)
{
    const QVariantList contractor =
        SqlWork->GetRowValues({"SELECT MD5(GUID), nazwa FROM kontrah WHERE GUID = ?", contractorGUID});
    const QStringList lines{"[Config]",
                            "ShowBottomZam=1",
                            "[Program]",
                            "TW_DBFILE=towary.xml",
                            "TD_DBFILE=treedict.xml",
                            "Dest_Email=",
                            "SMTP=" + OrdersMailServer(),
                            "ZM_DBFILE=zamowienie.xml",
                            "[Kontrah]",
                            "Narzut=30",
                            "kontrGUID=" + contractorGUID,
                            "kontrPasswd=" + contractor.value(0).toString(),
                            "kontrNazwa=" + contractor.value(1).toString().simplified(),
                            "[Network]",
                            "DB=" + (OrdersDatabase().isEmpty() ? "mirvok" : OrdersDatabase()),
                            "IP=" + OrdersServer(),
                            "Active=1",
                            ""};
    QStringEncoder theirCodePage("windows-1250");
    QSaveFile file(fileName);
    if (!file.open(QIODevice::WriteOnly) || file.write(theirCodePage.encode(lines.join("\r\n"))) < 0 || !file.commit())
        throw EError(QString("Nie można zapisać pliku %1: %2").arg(fileName, file.errorString()));
    SqlWork->ExecSQL({"UPDATE kontrah SET passwd = ? WHERE GUID = ?", TSecret{OrdersFirstPassword()}, contractorGUID});
}
