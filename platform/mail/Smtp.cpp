#include "Smtp.h"

#include <QBuffer>
#include <QSslConfiguration>

#include <curl/curl.h>

namespace {

class TSmtpTransfer
{
public:
    TSmtpTransfer(const TSmtpServer &server, const TLetter &letter);
    ~TSmtpTransfer();

    void Run(const std::function<bool()> &goOn);

private:
    template <class T>
    void Set(CURLoption option, T value)
    {
        curl_easy_setopt(FCurl, option, value);
    }
    void Connect();
    void Hear(curl_infotype kind, QByteArrayView line);
    QString Reason(CURLcode code) const;

    const TSmtpServer &FServer;
    QByteArray FText;
    QBuffer FUnsent{&FText};
    QString FAskedAbout; // a recipient
    QString FRefusal;    // in the server's words
    curl_slist *FRecipients = nullptr;
    CURLM *FMulti = nullptr;
    CURL *FCurl = nullptr;
};

TSmtpTransfer::TSmtpTransfer(const TSmtpServer &server, const TLetter &letter)
    : FServer(server), FText(ComposeLetter(letter))
{
    const QByteArrayList recipients = EnvelopeOf(letter);
    if (recipients.isEmpty())
        throw EError("Nie podano adresu odbiorcy.");
    for (const QByteArray &address : recipients)
        FRecipients = curl_slist_append(FRecipients, QByteArray('<' + address + '>').constData());
    FUnsent.open(QIODevice::ReadOnly);
    FCurl = curl_easy_init();
    FMulti = curl_multi_init();
    Connect();
    Set(CURLOPT_MAIL_FROM, QByteArray('<' + BareMailAddress(letter.From) + '>').constData());
    Set(CURLOPT_MAIL_RCPT, FRecipients);
    Set(CURLOPT_UPLOAD, 1L);
    Set(CURLOPT_INFILESIZE_LARGE, curl_off_t(FText.size()));
    Set(CURLOPT_READDATA, &FUnsent);
    Set(
        CURLOPT_READFUNCTION, +[](char *into, size_t, size_t size, void *unsent) {
            return size_t(static_cast<QBuffer *>(unsent)->read(into, qint64(size)));
        });
    Set(CURLOPT_VERBOSE, 1L); // to this function alone
    Set(CURLOPT_DEBUGDATA, this);
    Set(
        CURLOPT_DEBUGFUNCTION, +[](CURL *, curl_infotype kind, char *line, size_t size, void *transfer) {
            static_cast<TSmtpTransfer *>(transfer)->Hear(kind, QByteArrayView(line, qsizetype(size)));
            return 0;
        });
}

/// A server seldom says which of the recipients it refuses.
void TSmtpTransfer::Hear(curl_infotype kind, QByteArrayView line)
{
    constexpr QByteArrayView recipient = "RCPT TO:";
    if (kind == CURLINFO_HEADER_OUT)
        FAskedAbout =
            line.startsWith(recipient) ? QString::fromUtf8(line.sliced(recipient.size())).trimmed() + ' ' : "";
    else if (kind == CURLINFO_HEADER_IN && (line.startsWith('4') || line.startsWith('5')))
        FRefusal += std::exchange(FAskedAbout, {}) + QString::fromUtf8(line);
}

TSmtpTransfer::~TSmtpTransfer()
{
    curl_multi_remove_handle(FMulti, FCurl);
    curl_easy_cleanup(FCurl);
    curl_multi_cleanup(FMulti);
    curl_slist_free_all(FRecipients);
}

void TSmtpTransfer::Connect()
{
    constexpr long secondsToConnect = 30, secondsOfSilence = 120;
    QUrl url;
    url.setScheme(FServer.Port == 465 ? "smtps" : "smtp");
    url.setHost(FServer.Host);
    url.setPort(FServer.Port);
    Set(CURLOPT_URL, url.toEncoded().constData());
    Set(CURLOPT_PROXY, "");
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_CONNECTTIMEOUT, secondsToConnect);
    Set(CURLOPT_SERVER_RESPONSE_TIMEOUT, secondsOfSilence);
    Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    Set(CURLOPT_LOW_SPEED_TIME, secondsOfSilence);
    Set(CURLOPT_USE_SSL, long(CURLUSESSL_ALL));
    // The same authorities as for all else that the program asks in the net.
    QByteArray authorities;
    for (const QSslCertificate &authority : QSslConfiguration::defaultConfiguration().caCertificates())
        authorities += authority.toPem();
    curl_blob blob{authorities.data(), size_t(authorities.size()), CURL_BLOB_COPY};
    if (!authorities.isEmpty())
        Set(CURLOPT_CAINFO_BLOB, &blob);
    if (FServer.User.isEmpty())
        return;
    Set(CURLOPT_USERNAME, FServer.User.toUtf8().constData());
    Set(CURLOPT_PASSWORD, FServer.Password.toUtf8().constData());
}

void TSmtpTransfer::Run(const std::function<bool()> &goOn)
{
    constexpr int longestWait = 50; // ms
    curl_multi_add_handle(FMulti, FCurl);
    for (int running; curl_multi_perform(FMulti, &running) == CURLM_OK && running;) {
        // Once all is sent, only the server's answer tells whether the letter goes.
        if (!goOn() && !FUnsent.atEnd())
            throw EAbort();
        curl_multi_poll(FMulti, nullptr, 0, longestWait, nullptr);
    }
    int more;
    const CURLMsg *const end = curl_multi_info_read(FMulti, &more);
    const CURLcode code = end ? end->data.result : CURLE_FAILED_INIT;
    if (code != CURLE_OK && FUnsent.atEnd() && FRefusal.isEmpty())
        throw EUnconfirmedLetter(
            QString("Serwer poczty %1 nie potwierdził przyjęcia wiadomości; nie wiadomo, czy doszła.")
                .arg(FServer.Host));
    if (code != CURLE_OK)
        throw EError((Reason(code).arg(FServer.Host) + '\n' + FRefusal).trimmed());
}

QString TSmtpTransfer::Reason(CURLcode code) const
{
    switch (code) {
    case CURLE_URL_MALFORMAT:
    case CURLE_COULDNT_RESOLVE_HOST:
        return "Nie odnaleziono serwera poczty %1.";
    case CURLE_COULDNT_CONNECT:
        return "Nie można połączyć się z serwerem poczty %1.";
    case CURLE_OPERATION_TIMEDOUT:
        return "Serwer poczty %1 nie odpowiedział na czas.";
    case CURLE_USE_SSL_FAILED:
    case CURLE_SSL_CONNECT_ERROR:
        return "Serwer poczty %1 nie nawiązał szyfrowanego połączenia.";
    case CURLE_PEER_FAILED_VERIFICATION:
        return "Serwer poczty %1 nie potwierdził swojej tożsamości ważnym certyfikatem.";
    case CURLE_LOGIN_DENIED:
        return "Serwer poczty %1 nie przyjął loginu lub hasła konta.";
    default:
        return FRefusal.isEmpty()
                   ? QString("Połączenie z serwerem poczty %1 zostało przerwane (") + curl_easy_strerror(code) + ")."
                   : "Serwer poczty %1 nie przyjął wiadomości.";
    }
}

} // namespace

void SendBySmtp(const TSmtpServer &server, const TLetter &letter, const std::function<bool()> &goOn)
{
    TSmtpTransfer(server, letter).Run(goOn);
}
