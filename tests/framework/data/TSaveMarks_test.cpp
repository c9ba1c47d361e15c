#include <QTemporaryDir>

#include <poll.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <atomic>
#include <thread>

#include "TestShells.h"

namespace {

/// The network between a workstation and its server. It can fail at the next COMMIT, and the server does not notice.
class TFailingNetwork
{
public:
    enum TFault { None, LosesCommit, LosesAnswer };
    std::atomic<TFault> Fault = None;

    TFailingNetwork()
    {
        const sockaddr_un address = AddressOf(Socket());
        EXPECT_EQ(bind(FListener, reinterpret_cast<const sockaddr *>(&address), sizeof address), 0);
        listen(FListener, 5);
        FThread = std::thread([this] {
            for (int workstation; (workstation = accept(FListener, nullptr, nullptr)) >= 0; close(workstation))
                Carry(workstation);
        });
    }
    /// After the workstation has hung up.
    ~TFailingNetwork()
    {
        shutdown(FListener, SHUT_RDWR);
        FThread.join();
        close(FListener);
        std::ranges::for_each(FServerEnds, close);
    }
    QString Socket() const { return FFolder.filePath("network"); }

private:
    static sockaddr_un AddressOf(const QString &path)
    {
        sockaddr_un address{.sun_family = AF_UNIX};
        qstrncpy(address.sun_path, qPrintable(path), sizeof address.sun_path);
        return address;
    }
    static QByteArray Read(int from)
    {
        char bytes[4096];
        return QByteArray(bytes, std::max(ssize_t(0), read(from, bytes, sizeof bytes)));
    }
    void Carry(int workstation)
    {
        const int server = FServerEnds.emplace_back(socket(AF_UNIX, SOCK_STREAM, 0));
        EXPECT_EQ(connect(server, reinterpret_cast<const sockaddr *>(&FServer), sizeof FServer), 0);
        for (pollfd ends[] = {{workstation, POLLIN, 0}, {server, POLLIN, 0}}; poll(ends, 2, -1) > 0;) {
            const bool asks = ends[0].revents;
            const QByteArray bytes = Read(asks ? workstation : server);
            const TFault fault = asks && bytes.endsWith("\3COMMIT") ? Fault.exchange(None) : None;
            if (bytes.isEmpty() || fault == LosesCommit)
                return;
            send(asks ? server : workstation, bytes.constData(), bytes.size(), MSG_NOSIGNAL);
            if (fault == LosesAnswer)
                return void(Read(server));
        }
    }

    const QTemporaryDir FFolder;
    const sockaddr_un FServer = AddressOf(TTestServer::Instance().Socket());
    const int FListener = socket(AF_UNIX, SOCK_STREAM, 0);
    std::vector<int> FServerEnds;
    std::thread FThread;
};

/// A new contractor with a telephone is being typed in.
struct TSaveMarksTest : TShellTest
{
    void SetUp() override
    {
        TShellTest::SetUp();
        TConnectionParams params = Connection.Params();
        params.Socket = Network.Socket();
        Connection.Close();
        Connection.SetParams(params);
        Connection.Open();
        ASSERT_TRUE(Contractor.OpenForKeyWithDetails({}, omNew));
        Contractor["nazwa"]->SetValue("Za siedmioma routerami");
        Contacts.Append();
        Contacts["adres"]->SetValue("+48777");
    }
    void TearDown() override
    {
        Connection.Close();
        TShellTest::TearDown();
    }
    QString Stored() const
    {
        return SqlWork->GetStringValue({"SELECT GROUP_CONCAT(ROUND(kredyt), ' ', T.adres) FROM kontrah K "
                                        "JOIN kontakty T ON T.kontrGUID = K.GUID WHERE K.GUID = ?",
                                        Contractor.KeyValue()});
    }

    TFailingNetwork Network;
    TContractorEditor Contractor;
    TContactsEditor Contacts{Contractor};
};

TEST_F(TSaveMarksTest, ASaveWhoseAnswerIsLostHasSucceeded)
{
    for (const int credit : {100, 200}) {
        Contractor.EditIfNeeded();
        Contractor["kredyt"]->SetValue(credit);
        Network.Fault = TFailingNetwork::LosesAnswer;
        EXPECT_TRUE(Contractor.ApplyChanges());
        EXPECT_EQ(Network.Fault, TFailingNetwork::None);
        EXPECT_EQ(Contractor.GetChangeCount(), 0);
        EXPECT_EQ(Stored(), QString("%1 +48777").arg(credit));
    }
}

TEST_F(TSaveMarksTest, ASaveWhoseCommitIsLostCanBeRepeatedAtOnce)
{
    ASSERT_TRUE(Contractor.ApplyChanges());
    Contractor.EditIfNeeded();
    Contractor["kredyt"]->SetValue(300);
    Network.Fault = TFailingNetwork::LosesCommit;
    try {
        Contractor.ApplyChanges();
        ADD_FAILURE() << "the mark of the save before was taken for this one's";
    } catch (const EConnectionLost &error) {
        EXPECT_TRUE(error.Message().contains("cofnięto")) << error.what();
    }
    EXPECT_EQ(Stored(), "0 +48777");
    EXPECT_TRUE(Contractor.ApplyChanges()) << "the former connection holds no rows";
    EXPECT_EQ(Stored(), "300 +48777");
}

} // namespace
