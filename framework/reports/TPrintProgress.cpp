#include "TPrintProgress.h"

#include "framework/props/JClasses.h"

TPrintProgress::TPrintProgress(const QString &title)
{
    if (FOpen++ > 0)
        return;
    DBScreenApp->ProgressWait(title);
    DBScreenApp->ProgressSetCancelVisible(true);
}

TPrintProgress::~TPrintProgress()
{
    if (--FOpen == 0)
        DBScreenApp->ProgressEnd();
}

bool TPrintProgress::Tell(const QString &text)
{
    constexpr int readable = 100; // milliseconds; nobody reads faster, and windows take time
    if (FSinceTold.isValid() && FSinceTold.elapsed() < readable)
        return true;
    if (FOpen == 1)
        DBScreenApp->ProgressText(text);
    DBScreenApp->ProcessMessages();
    FSinceTold.start();
    return !DBScreenApp->ProgressCancelled();
}

std::function<bool(int)> TPrintProgress::TellPages(const QString &what)
{
    return [this, what](int page) { return Tell(QStringLiteral("%1 %2").arg(what).arg(page + 1)); };
}
