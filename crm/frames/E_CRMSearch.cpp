#include "E_CRMSearch.h"

#include "FR_CRMSearch.h"
#include "framework/forms/TEOkCancelDlg.h"

bool ExecuteCRMSearchDialog(QStringList &events, bool multiple)
{
    auto *const search = new TFRCRMSearch;
    search->SetCheckColumnVisible(multiple);
    search->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    search->setMinimumSize(search->fontMetrics().averageCharWidth() * 90, search->fontMetrics().lineSpacing() * 24);
    TEOkCancelDlg dialog("Wyszukiwanie zdarzeń ...", Form{Control(search)});
    dialog.setObjectName("TESearchOkCancelDlg");
    QTimer::singleShot(0, search, [search] { search->setFocus(); });
    if (!dialog.Execute())
        return false;
    for (const QString &event : multiple ? search->CheckedEvents() : QStringList(search->CurrentEvent()))
        if (!event.isEmpty() && !events.contains(event))
            events += event;
    return true;
}
