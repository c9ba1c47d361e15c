#include "framework/props/JPlaces.h"

namespace {

QString Heard;

class TActor : public IPlacesActor
{
public:
    explicit TActor(char name) : Name(name) {}
    void Notify(const QString &, const QVariant &, const QVariant &) override
    {
        Heard += QChar(Name);
        if (OnNotify)
            OnNotify();
    }

    char Name;
    std::function<void()> OnNotify;
};

} // namespace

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
