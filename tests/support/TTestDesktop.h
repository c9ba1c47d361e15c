#pragma once

#include <QDesktopServices>

/// The programs that the desktop would start.
class TTestDesktop : public QObject
{
    Q_OBJECT
public:
    TTestDesktop()
    {
        for (const char *const scheme : Schemes)
            QDesktopServices::setUrlHandler(scheme, this, "Open");
    }
    ~TTestDesktop() override
    {
        for (const char *const scheme : Schemes)
            QDesktopServices::unsetUrlHandler(scheme);
    }
    Q_SLOT void Open(const QUrl &link) { Opened += link.toEncoded(); }

    static constexpr const char *Schemes[]{"tel", "mailto", "http", "https", "file"};
    QStringList Opened;
};
