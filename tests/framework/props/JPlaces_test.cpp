#include "framework/props/JPlaces.h"

namespace {

QString Heard;

class TActor : public IPlacesActor
{
public:
    TActor(char name, const QString &handles = {}) : Name(name), Handles(handles) {}
    bool Notify(const QString &message, const QVariant &, const QVariant &) override
    {
        Heard += QChar(Name);
        if (OnNotify)
            OnNotify();
        return message == Handles;
    }

    char Name;
    QString Handles;
    std::function<void()> OnNotify;
};

} // namespace

TEST(JPlaces, TheYoungestHearsFirstAndTheOneWhoDoesItLast)
{
    TActor a('a', "GOTO"), b('b', "GOTO"), c('c');
    Heard.clear();
    EXPECT_TRUE(TPlaces::Request("GOTO"));
    EXPECT_EQ(Heard, "cb");
    Heard.clear();
    EXPECT_TRUE(TPlaces::Broadcast("GOTO"));
    EXPECT_EQ(Heard, "cba");
    EXPECT_FALSE(TPlaces::Request("NOBODY"));
}

TEST(JPlaces, AWindowMayCloseOverWhatItHears)
{
    TActor a('a');
    auto b = std::make_unique<TActor>('b');
    TActor c('c');
    c.OnNotify = [&] { b.reset(); };
    Heard.clear();
    TPlaces::Broadcast(UPDATEUPRAWNIENIA);
    EXPECT_EQ(Heard, "ca");
}
