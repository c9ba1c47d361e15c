#include "C_OwnGroups.h"

#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/JPlaces.h"
#include "platform/data/TSQLDataSet.h"

namespace {

class TOwnGroups final : public IPlacesActor
{
public:
    const QVariantList &Keys()
    {
        if (const QString person = User->GetUserGUID(); FPerson != person) {
            FKeys.clear();
            const auto groups =
                SqlWork->OpenQuery({"SELECT grupaGUID FROM grupy_osob WHERE osobaGUID = ? ORDER BY 1", person});
            for (; !groups->Eof(); groups->Next())
                FKeys += (*groups)["grupaGUID"]->AsString();
            FPerson = person;
        }
        return FKeys;
    }

private:
    void Notify(const QString &message, const QVariant &, const QVariant &) override
    {
        if (message == UPDATEUPRAWNIENIA || message == USERCHANGED)
            FPerson.clear();
    }

    QString FPerson; // whose they are
    QVariantList FKeys;
};

} // namespace

TSqlText OwnGroups()
{
    static TOwnGroups groups;
    return TSqlText::List(groups.Keys());
}
