#include "MakerService.h"

#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QUrlQuery>

#include "framework/props/TSetting.h"

static const TSetting<QString> ChangesAddress("System", "Adres_historii_zmian", "");
static const TSetting<bool> TellsOfNewVersions("System", "Informuj_o_delta_SQL_Zmian", false);
static const TSetting<QString> VersionAddress("System", "Adres_informacji_o_wersji", "");

static void Fetch(const QUrl &address, QObject *asker, const TRemoteAnswer &answer)
{
    if (address.scheme() != "https" && address.scheme() != "http")
        return answer({});
    constexpr int patience = 10000; // milliseconds
    auto *const network = new QNetworkAccessManager(asker);
    network->setTransferTimeout(patience);
    QObject::connect(network, &QNetworkAccessManager::finished, asker, [network, answer](QNetworkReply *reply) {
        network->deleteLater();
        answer(reply->error() == QNetworkReply::NoError ? QString::fromUtf8(reply->readAll()) : QString());
    });
    network->get(QNetworkRequest(address));
}

void GetVersionLog(const QString &since, QObject *asker, const TRemoteAnswer &answer)
{
    QUrl address(ChangesAddress());
    address.setPath("/webserv/v1/");
    address.setQuery(
        QUrlQuery{{"CMD", "GETVERSIONLOG"}, {"data", since}, {"prog", "Kelt"}, {"tryb", "newto"}, {"ifdef", ""}});
    Fetch(address, asker, answer);
}

void CheckSQLVersion(int local, QObject *asker, const TRemoteAnswer &answer)
{
    if (!TellsOfNewVersions())
        return answer({});
    Fetch(VersionAddress(), asker, [=](const QString &text) {
        static const QRegularExpression line("^SQL=(\\d+)", QRegularExpression::MultilineOption);
        const int current = line.match(text).captured(1).toInt();
        if (current == 0 || current == local)
            return answer({});
        answer(
            QString("UWAGA Wykryto nieaktualną definicję SQL Zmian !\n\nwzorcowa (zalecana): %1\nlokalna wersja: %2\n"
                    "różnica: %3\n\nNieaktualna wersja SQL Zmian może powodować błędy w działaniu programu.\n"
                    "Prosimy o kontakt z administratorem systemu.")
                .arg(current)
                .arg(local)
                .arg(current - local));
    });
}
