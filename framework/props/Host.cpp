#include "Host.h"

#include <QNetworkInterface>

QString GetComputerNameStr()
{
    const QString name = QSysInfo::machineHostName();
    return name.isEmpty() ? QStringLiteral("nieznany") : name;
}

static QList<QNetworkInterface> NetworkCards()
{
    QList<QNetworkInterface> cards = QNetworkInterface::allInterfaces();
    cards.removeIf([](const QNetworkInterface &card) {
        return card.flags() & QNetworkInterface::IsLoopBack || card.hardwareAddress().isEmpty();
    });
    // Bridges and tunnels come and go with the programs that make them; a card is a device.
    std::stable_partition(cards.begin(), cards.end(), [](const QNetworkInterface &card) {
        return QFileInfo::exists(QStringLiteral("/sys/class/net/%1/device").arg(card.name()));
    });
    return cards;
}

QString GetLocalIPAddress()
{
    for (const QNetworkInterface &card : NetworkCards())
        for (const QNetworkAddressEntry &entry : card.addressEntries())
            if (entry.ip().protocol() == QAbstractSocket::IPv4Protocol && !entry.ip().isLinkLocal())
                return entry.ip().toString();
    return QStringLiteral("nieznany");
}

QString HostInfoText()
{
    return QStringLiteral("IP: [%1], alias:\"%2\"").arg(GetLocalIPAddress(), GetComputerNameStr());
}

QString GetFirstMacAddress()
{
    const QList<QNetworkInterface> cards = NetworkCards();
    return cards.isEmpty() ? QString() : cards.first().hardwareAddress();
}
