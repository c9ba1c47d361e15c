#include "C_SpokenLanguage.h"

#include "framework/data/SqlWork.h"
#include "framework/data/TAppLanguagesDBPersist.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "platform/data/TClientDataSet.h"

static const TSetting<bool> IsTranslated("Wydruki\\FV", "Tlumaczenia na dokumentach", true);

namespace {

/// What the company says to customers abroad.
class TDocumentLanguages : public TAppLanguagesDBPersist
{
    TClientDataSet *LoadTranslations() override
    {
        FRows = SqlWork->OpenClientDataSet("SELECT * FROM lang_translations WHERE object_name = ''");
        return FRows.get();
    }

    std::unique_ptr<TClientDataSet> FRows;
};

} // namespace

TSpokenLanguage::TSpokenLanguage() = default;

TSpokenLanguage::~TSpokenLanguage()
{
    End();
}

void TSpokenLanguage::Speak(const QString &language)
{
    if (language.isEmpty() || language == u"pl" || !IsTranslated() || FUsual)
        return;
    FOfCustomers = std::make_unique<TDocumentLanguages>();
    FUsual = {AppLanguages, AppLanguages->TargetLanguage};
    AppLanguages = FOfCustomers.get();
    AppLanguages->TargetLanguage = language;
}

void TSpokenLanguage::End()
{
    if (!FUsual)
        return;
    AppLanguages = FUsual->first;
    AppLanguages->TargetLanguage = FUsual->second;
    FUsual.reset();
}

/// "Przelew 14 dni" is said with the words for "Przelew %d dni".
void TSpokenLanguage::Translate(QVariant &value) const
{
    if (!FUsual || value.typeId() != QMetaType::QString)
        return;
    static const QRegularExpression anyNumber("\\d+");
    const QString text = value.toString(), number = anyNumber.match(text).captured();
    const auto say = [](const QString &polish) {
        return AppLanguages->TranslateOrKeep(polish, AppLanguages->TargetLanguage);
    };
    QString said = say(text);
    if (said == text && !number.isEmpty()) {
        const QString pattern = QString(text).replace(text.indexOf(number), number.size(), "%d");
        if (const QString words = say(pattern); words != pattern)
            said = QString(words).replace("%d", number);
    }
    value = said;
}
