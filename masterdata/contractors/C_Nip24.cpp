#include "C_Nip24.h"

#include <QJsonDocument>
#include <QJsonObject>
#include <QNetworkAccessManager>
#include <QNetworkReply>

#include "framework/data/SqlWork.h"
#include "framework/forms/TFProgressWizard.h"
#include "framework/props/IUser.h"
#include "platform/data/EError.h"

static const TSetting<bool> TracesHttps("", "SSLEAY_DEBUG", false);

// Asking

static QUrl ServiceUrl(const QString &address, const QString &nip)
{
    QStringList values{nip, SqlWork->GetStringValue("SELECT `Value` FROM _db_globals WHERE `Key` = 'Owner'", "ALL"),
                       User->GetSessionGUID()};
    QStringList parts = address.trimmed().split("%s");
    QString text = parts.takeFirst();
    for (int i = 0; i < parts.size(); ++i)
        text += QString::fromLatin1(QUrl::toPercentEncoding(values.value(i))) + parts[i];
    const QUrl url(text);
    if (url.scheme() != u"https" || url.host().isEmpty())
        throw EError("Adres serwisu z danymi firm musi zaczynać się od https://. Popraw go w ustawieniach systemu.");
    return url;
}

static QString FailureOf(const QNetworkReply &reply)
{
    const int status = reply.attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
    if (reply.error() == QNetworkReply::SslHandshakeFailedError)
        return "Serwer nie potwierdził swojej tożsamości ważnym certyfikatem.";
    if (reply.error() == QNetworkReply::OperationCanceledError)
        return "Serwer nie odpowiedział na czas.";
    if (reply.error() == QNetworkReply::RemoteHostClosedError)
        return "Serwer przerwał połączenie przed końcem odpowiedzi.";
    return status >= 300 ? QString("Serwer odpowiedział kodem %1.").arg(status) : reply.errorString();
}

/// False when the user has had enough.
static bool WaitForReply(QNetworkReply &reply, TFProgressWizard &progress)
{
    QEventLoop loop;
    QTimer watch;
    QObject::connect(&reply, &QNetworkReply::finished, &loop, &QEventLoop::quit);
    watch.callOnTimeout(&loop, [&] {
        if (progress.Cancelled())
            loop.quit();
    });
    watch.start(50);
    if (!reply.isFinished())
        loop.exec();
    return reply.isFinished();
}

std::optional<QString> AskCompanyService(const QString &address, const QString &nip)
{
    constexpr int patience = 60'000; // ms without a byte
    QNetworkRequest request(ServiceUrl(address, nip));
    request.setRawHeader("Accept", "text/html, */*");
    request.setRawHeader("Accept-Charset", "utf-8");
    request.setRawHeader("Content-Type", "text/plain");
    request.setRawHeader("Content-Language", "pl-PL");
    request.setAttribute(QNetworkRequest::Http2AllowedAttribute, false);
    request.setTransferTimeout(patience);

    TFProgressWizard &progress = ProgressWizard();
    progress.Start("Pobieranie danych z serwera", "Łączenie z " + request.url().host(), 0, true);
    QNetworkAccessManager network;
    QNetworkReply &reply = *network.post(request, QByteArray());
    QObject::connect(&reply, &QNetworkReply::encrypted, &progress,
                     [&] { progress.AddLine("Połączenie zaszyfrowane"); });
    const bool answered = WaitForReply(reply, progress);
    if (answered && TracesHttps()) {
        progress.AddLine(reply.error() ? reply.errorString() : QString("Odebrano %1 B").arg(reply.bytesAvailable()));
        progress.Finish();
    } else {
        progress.Close();
    }

    if (!answered)
        return {};
    if (reply.error())
        throw EError("Problem z połączeniem się z serwerem.\n" + FailureOf(reply));
    const QString answer = QString::fromUtf8(reply.readAll());
    if (answer.startsWith(u"Błąd:"))
        throw EError(answer);
    return answer;
}

// Reading

namespace {

class TServiceAnswer
{
public:
    explicit TServiceAnswer(const QString &text) : FValues(QJsonDocument::fromJson(text.toUtf8()).object()) {}

    /// Numbers and truth values too; the service writes texts as in XML.
    QString operator[](const char *key) const
    {
        QString text = FValues[QLatin1String(key)].toVariant().toString();
        for (const auto &[entity, sign] :
             {std::pair("&quot;", "\""), {"&apos;", "'"}, {"&lt;", "<"}, {"&gt;", ">"}, {"&amp;", "&"}})
            text.replace(entity, sign);
        return text.trimmed();
    }

private:
    const QJsonObject FValues;
};

} // namespace

std::optional<TRegisterEntry> ReadRegisterEntry(const QString &answer)
{
    static const QRegularExpression quotes("[\"']"), signs(R"([ !"#$&'*,\-./?@\\])");
    const TServiceAnswer entry(answer);
    if (entry["Nazwa"].isEmpty())
        return {};
    return TRegisterEntry{entry["Nazwa"].remove(quotes), entry["Nazwa"].remove(signs), entry["Kod"], entry["Miasto"],
                          entry["Ulica"]};
}

bool IsPolishNip(const QString &nip)
{
    return nip.startsWith(u"PL", Qt::CaseInsensitive) || (!nip.isEmpty() && nip.front().isDigit());
}

static std::optional<TVatStatus> ReadNipStatus(const QString &answer)
{
    constexpr int activePayer = 2;
    const TServiceAnswer reply(answer);
    bool isNumber = false;
    const int status = reply["status"].toInt(&isNumber);
    if (!isNumber)
        return {};
    return TVatStatus{status == activePayer,
                      {"Nip: " + reply["nip"], reply["name"], "Status: " + reply["status"], reply["result"],
                       "Data: " + reply["date"], "Źródło: " + reply["source"]}};
}

std::optional<TVatStatus> ReadVIESData(const QString &answer)
{
    const TServiceAnswer reply(answer);
    const QString verdict = reply["valid"].toLower();
    const bool valid = verdict == u"true" || verdict == u"1";
    if (!valid && verdict != u"false" && verdict != u"0")
        return {};
    return TVatStatus{valid,
                      {" Kod kraju: " + reply["countryCode"], " Numer:     " + reply["vatNumber"],
                       valid ? " Spr:       Poprawny" : " Spr:       Niepoprawny", " Nazwa:     " + reply["traderName"],
                       " Typ:       " + reply["traderCompanyType"],
                       " Adres:     " + reply["traderAddress"].replace("\\n", " ").simplified()}};
}

std::optional<TVatStatus> AskVatStatus(const QString &nip)
{
    const bool polish = IsPolishNip(nip);
    const auto answer = AskCompanyService(polish ? NipStatusAddress() : VIESAddress(), nip);
    if (!answer)
        return {};
    const auto status = polish ? ReadNipStatus(*answer) : ReadVIESData(*answer);
    if (!status)
        throw EError("Odpowiedź serwera jest niepełna. Status płatnika VAT nie został zmieniony.");
    return status;
}
