#include "framework/props/TSetting.h"

// What a new company starts with is what the program would assume without the row, and no setting has two declarations.
TEST(Settings, AgreeWithTheFixedRows)
{
    QFile fixed(QCoreApplication::applicationDirPath() + "/database/fixed/settings_of_company.sql");
    ASSERT_TRUE(fixed.open(QIODevice::ReadOnly));
    const QRegularExpression row(R"(^  \('([^']*)', '([^']*)', '(\w)', (?:'((?:[^']|'')*)'|([^')]*))\))",
                                 QRegularExpression::MultilineOption);
    QHash<QString, std::pair<QString, QString>> rows;
    for (const QRegularExpressionMatch &found : row.globalMatch(QString::fromUtf8(fixed.readAll())))
        rows[(found.captured(1).replace("\\\\", "\\") + '|' + found.captured(2)).toLower()] = {
            found.captured(3),
            found.captured(4).replace("''", "'").replace("\\n", "\n").replace("\\r", "\r").replace("\\\\", "\\") +
                found.captured(5)};

    const QMap<TSettingType, QString> kinds{{stString, "A"},  {stBool, "B"},  {stDate, "D"},
                                            {stInteger, "I"}, {stFloat, "N"}, {stMemo, "X"}};
    QSet<QString> declared;
    for (const TSettingBase *const setting : TSettingBase::All()) {
        const QString name = (setting->Path + '|' + setting->Key).toLower();
        SCOPED_TRACE(qPrintable(name));
        EXPECT_FALSE(declared.contains(name)) << "declared twice";
        declared += name;
        if (!kinds.contains(setting->Type))
            continue;
        if (!rows.contains(name)) {
            ADD_FAILURE() << "no fixed row, so the administrator cannot find it";
            continue;
        }
        const auto [kind, value] = rows[name];
        EXPECT_EQ(kind, kinds[setting->Type]);
        if (setting->Type == stFloat)
            EXPECT_TRUE(TDecimal::Parse(value) == setting->Default.value<TDecimal>());
        else if (setting->Type == stBool)
            EXPECT_EQ(value == "1", setting->Default.toBool());
        else
            EXPECT_EQ(value == "NULL" ? QString() : value, setting->Default.toString());
    }
    EXPECT_FALSE(declared.isEmpty());
}
