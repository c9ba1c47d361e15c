// What a new card shows is what is stored when nobody touches it.

#include "TWalk.h"

#include "framework/data/IDBPlacesPersistant.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TFormView.h"

namespace {

class TBeginner : public TWalker
{
public:
    void LookAt(QWidget &window) override
    {
        auto *const card = qobject_cast<TEData *>(&window);
        if (!card || card->Mode() != emNew)
            return;
        const QList<TFormView *> forms = window.findChildren<TFormView *>();
        const auto defaults =
            SqlWork->OpenQuery({"SELECT column_name AS name, column_default AS value FROM information_schema.columns "
                                "WHERE table_schema = DATABASE() AND table_name = ? AND column_default + 0 <> 0",
                                card->Shell()->GetMainTableName()});
        for (; !defaults->Eof(); defaults->Next()) {
            const QString name = (*defaults)["name"]->AsString();
            const TField *const field = card->Shell()->GetDataSet()->FindField(name);
            const bool isShown =
                std::ranges::any_of(forms, [&](const TFormView *form) { return form->ControlOf(name); });
            EXPECT_FALSE(isShown && field && field->IsNull())
                << qPrintable(window.windowTitle() + ": " + name + " will be " + (*defaults)["value"]->AsString());
        }
    }
};

using TNewRecords = TWalk<TBeginner>;

TEST_F(TNewRecords, ShowWhatTheServerWouldStore)
{
    for (IDBPlacesPersistant *const place : TPlaces::All())
        if (place->HasCard())
            Step("new card", [&] { place->ModifyItem({}, omNew); });
    EXPECT_GT(Walker.Cards, 0);
}

} // namespace
