#include <QVariantList>

// What every template may ask for: the company, the user, the section; and the functions its script may call.

#include "CompanyLogo.h"
#include "TRPresentRepPersist.h"

#include "framework/data/SqlWork.h"
#include "framework/props/AmountToWords.h"
#include "framework/props/Files.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "framework/props/Texts.h"
#include "framework/reports/PageFooter.h"
#include "platform/data/Formats.h"
#include "shell/start/TOwnerApp.h"

static const TSetting<QString> StampFile("Wydruki", "Pieczatka firmowa na wydrukach", "pieczatka.jpg");
static const TSetting<QString> CompanyLogo("DaneFirmy", "Logo", "");

namespace {

QString CompanySetting(const QString &name)
{
    return SettingsRegistry->ReadString(name, "(brak danych)", "DaneFirmy");
}

/// The database, and as the company wants it, who printed.
QString FooterText()
{
    const QString text = SqlWork->GetConnection()->Params().Database + GetPrintingUser();
    return AppLanguages->TranslateOrKeep(AppSupport->GetPrintedByText(true, text));
}

/// The picture of the company's stamp; empty without one.
QString Stamp()
{
    const QString name = StampFile();
    const QString file = FindReportFile(name, false, true);
    return QFile::exists(file) ? file : QString();
}

QString Country()
{
    return SqlWork->GetStringValue("SELECT s.nazwa FROM IReg i JOIN Kraje s ON i.valuea = s.idn_kraju "
                                   "WHERE i.idkey = 'Kraj' AND i.idpath LIKE '%DaneFirmy' LIMIT 1");
}

const struct
{
    const char *Name;
    QString (*Value)();
} CompanyValues[] = {
    {"V_NazwaFirmy", [] { return OwnerApp.Name; }},
    {"V_ShortNazwaFirmy", [] { return CompanySetting("Nazwa_skrocona"); }},
    {"V_AdresFirmy", [] { return OwnerApp.AddressInfo; }},
    {"V_Miasto", [] { return OwnerApp.City; }},
    {"V_Kraj", Country},
    {"V_KrajWystawcy", Country},
    {"V_NIPFirmy", [] { return OwnerApp.NIP; }},
    {"V_KRSFirmy", [] { return CompanySetting("KRS"); }},
    {"V_KRS", [] { return CompanySetting("KRS"); }},
    {"V_TelefonFirmy", [] { return OwnerApp.Phone; }},
    {"V_FaxFirmy", [] { return OwnerApp.Fax; }},
    {"V_EmailFirmy", [] { return OwnerApp.Mail; }},
    {"V_OwnerContact", [] { return OwnerApp.Contact; }},
    {"V_Logo", [] { return PrintedLogo().isEmpty() ? CompanyLogo() : PrintedLogo(); }},
    {"V_PieczatkaFirmowa", Stamp},
    {"V_PodpisOsoba_L", [] { return User->GetFullName(); }},
    {"V_Wystawil", [] { return User->GetFullName(); }},
    {"FOOTERTEXT", FooterText},
};

QString WithoutPolishLetters(const QString &text)
{
    QString result;
    for (const QChar letter : text.normalized(QString::NormalizationForm_D)) {
        if (letter.category() != QChar::Mark_NonSpacing)
            result += letter == u'ł' ? u'l' : letter == u'Ł' ? u'L' : letter;
    }
    return result;
}

TDecimal Amount(const QVariant &value)
{
    return ToDecimal(value).value_or(0);
}

/// A digit chooses the way of writing, a language the usual one for it.
TWordsMode WordsMode(const QString &language)
{
    bool isNumber = false;
    const int mode = language.toInt(&isNumber);
    if (isNumber)
        return TWordsMode(qBound(int(wmDigits), mode, int(wmEnglish)));
    return language.isEmpty() || language.compare(u"PL", Qt::CaseInsensitive) == 0 ? wmPolish : wmEnglish;
}

using TArguments = QVariantList;
const struct
{
    const char *Name;
    QVariant (*Call)(const TArguments &a);
} Functions[] = {
    {"Get_Slownie", [](const TArguments &a) -> QVariant { return AmountToWords(wmPolish, "PLN", Amount(a[0]).Abs()); }},
    {"Get_SlownieWal",
     [](const TArguments &a) -> QVariant {
         return AmountToWords(WordsMode(a[2].toString()), a[1].toString(), Amount(a[0]).Abs());
     }},
    {"ConcatStr",
     [](const TArguments &a) -> QVariant {
         return ConcatWithSeparator(a[0].toString(), a[1].toString(), a[2].toString());
     }},
    {"ConvertCharSet",
     [](const TArguments &a) -> QVariant {
         return a[2] == QVariant("no") ? WithoutPolishLetters(a[0].toString()) : a[0].toString();
     }},
    {"Rnd2", [](const TArguments &a) { return QVariant::fromValue(Amount(a[0]).Rounded(2)); }},
    {"RndN", [](const TArguments &a) { return QVariant::fromValue(Amount(a[1]).Rounded(a[0].toInt())); }},
    {"T", [](const TArguments &a) -> QVariant { return AppLanguages->TranslateOrKeep(a[0].toString()); }},
    {"Get_FileDir", [](const TArguments &a) -> QVariant { return FindReportFile(a[0].toString(), true, true); }},
};

} // namespace

void TRPresentRepPersist::GetVariable(const QString &name, QVariant &value)
{
    for (const auto &known : CompanyValues) {
        if (name.compare(QLatin1String(known.Name), Qt::CaseInsensitive) == 0)
            value = known.Value();
    }
    if (name == "V_Scenario" || name == "V_Scenariusz")
        value = Scenario;
    else if (name == "V_PrintMode")
        value = PresentMode == pmPrint ? "PRINT" : PresentMode == pmPreview ? "PREVIEW" : "EXPORT";
}

void TRPresentRepPersist::GetReportValue(const QString &name, QVariant &value)
{
    const TFRCollectorItem *const item = Collector.GetCurrentItem();
    const TPrintParams section = item ? item->Params : TPrintParams();
    for (const QString &own : {Params[name], section[name]}) {
        if (!own.isEmpty())
            value = own;
    }
    if (name.startsWith("IPS_") && FAnswers.contains(name.mid(4)))
        value = FAnswers[name.mid(4)];
    const QString language = section["V_Lang"];
    if (!language.isEmpty() && value.typeId() == QMetaType::QString)
        value = AppLanguages->TranslateOrKeep(value.toString(), language);
}

QStringList TRPresentRepPersist::ReportFunctions()
{
    QStringList names;
    for (const auto &function : Functions)
        names += function.Name;
    return names;
}

QVariant TRPresentRepPersist::CallScriptFunction(const QString &name, const QVariantList &arguments)
{
    for (const auto &function : Functions) {
        if (name.compare(QLatin1String(function.Name), Qt::CaseInsensitive) == 0)
            return function.Call(arguments + QVariantList(3));
    }
    return {};
}
