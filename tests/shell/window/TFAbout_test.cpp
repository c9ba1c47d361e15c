#include "shell/window/TFAbout.h"

#include <QTcpServer>
#include <QTcpSocket>
#include <QtTest/QTest>

#include "framework/data/SqlWork.h"
#include "framework/props/TDRegOvra.h"
#include "support/TTestLogin.h"
#include "support/TTestPost.h"
#include "support/TTestUser.h"

namespace {

/// The maker's server: it recommends a version of the database, and tells of one change.
struct TMakersServer : QTcpServer
{
    explicit TMakersServer(int version)
    {
        listen(QHostAddress::LocalHost);
        connect(this, &QTcpServer::newConnection, this, [this, version] {
            QTcpSocket *const asker = nextPendingConnection();
            connect(asker, &QTcpSocket::readyRead, asker, [asker, version] {
                const bool history = asker->readAll().contains("CMD=GETVERSIONLOG");
                asker->write("HTTP/1.0 200 OK\r\n\r\n" +
                             (history ? "<b>Nowe etykiety</b>" : "[INFO]\r\nSQL=" + QByteArray::number(version)));
                asker->disconnectFromHost();
            });
        });
    }
    QString Address() const { return QString("http://127.0.0.1:%1/wersja.txt").arg(serverPort()); }
};

} // namespace

TEST(TFAbout, TellsWhatTheMakerPublishes)
{
    const TTestLogin login;
    const TMakersServer maker(SqlWork->GetIntegerValue("SELECT nr FROM wersja") + 3);
    for (const char *const address : {"Adres_historii_zmian", "Adres_informacji_o_wersji"})
        SettingsRegistry->WriteString(address, maker.Address(), "System");
    SettingsRegistry->WriteBool("Informuj_o_delta_SQL_Zmian", true, "System");
    TFAbout about;
    TTestUser::TurnTo(about);
    EXPECT_TRUE(QTest::qWaitFor([&] { return TTestUser::Sees(about, "różnica: 3"); }, 20000));
    TTestUser::Key(about, Qt::Key_H, Qt::AltModifier);
    EXPECT_TRUE(QTest::qWaitFor([&] { return TTestUser::Sees(about, "Nowe etykiety"); }, 20000));
    TTestUser::TakePicture(about);
    SettingsRegistry->WriteBool("Informuj_o_delta_SQL_Zmian", false, "System");
}

TEST(TFAbout, AReportThatWasNotSentIsNoSuccess)
{
    struct : TTestPost
    {
        void SendDirectPlain(TMail mail) override
        {
            if (std::exchange(Body, mail.Body).isEmpty())
                throw EError("Brak połączenia");
        }
        QString Body;
    } post;
    const TTestLogin login;
    SettingsRegistry->WriteString("System_raport_mail", "pomoc@firma.example", "Mail");
    TFAbout about;
    TTestUser::TurnTo(about);
    TTestUser user;
    for (const char *const result : {"Zakończono z błędami!", "Zakończono pomyślnie!"}) {
        user.Expect([=](QDialog &dialog) {
            EXPECT_EQ(dialog.windowTitle(), result);
            TTestUser::Press(dialog, "OK");
        });
        TTestUser::Press(about, "Wyślij");
    }
    EXPECT_TRUE(post.Body.contains("Nazwa bazy: "));
}
