#include <QSettings>
#include <QTemporaryDir>

#include <gtest/gtest.h>

#include "platform/forms/TApplication.h"

int main(int argc, char **argv)
{
    testing::InitGoogleTest(&argc, argv);
    // Settings of the user who runs the tests are none of their business.
    QTemporaryDir settings;
    QSettings::setDefaultFormat(QSettings::IniFormat);
    QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, settings.path());
    QCoreApplication::setOrganizationName(QStringLiteral("VEROLAN"));
    QCoreApplication::setApplicationName(QStringLiteral("VEROLAN"));
    TApplication application(argc, argv);
    return RUN_ALL_TESTS();
}
