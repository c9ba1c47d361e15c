#include "R_ShopFloorPapers.h"

#include "framework/props/JClasses.h"
#include "reports/print/TRCallPresentRep.h"

const QList<TShopFloorPaper> &TransferPapers()
{
    static const QList<TShopFloorPaper> papers{{"PR_PMW1", "Przekaz MW Elementów"},
                                               {"PR_PMW2", "Przekaz MW Detali"},
                                               {"PR_PMW1Z", "Przekaz MW Elementów dla zlec"},
                                               {"PR_PMW2Z", "Przekaz MW Detali dla zlec"},
                                               {"PR_PMWKOR", "Przekaz korekty mas"}};
    return papers;
}

const QList<TShopFloorPaper> &ShipmentPapers()
{
    static const QList<TShopFloorPaper> papers{
        {"PR_WZM", "Wersja polska "},          {"PR_WZM2_PL", "Wersja polska 2 "},
        {"PR_WZM_EN", "Wersja angielska "},    {"PR_WZM2_EN", "Wersja angielska 2 "},
        {"PR_WZM3_EN", "Wersja angielska 3 "}, {"PR_WZM_DE", "Wersja niemiecka "},
        {"PR_WZM2_DE", "Wersja niemiecka 2 "}, {"PR_WZM3_DE", "Wersja niemiecka 3 "}};
    return papers;
}

QString TransferPaper(int kind, bool ofOrder)
{
    static const QHash<int, QString> papers{{2, "PR_PMW1"}, {3, "PR_PMW2"}, {8, "PR_PMWKOR"}};
    if (ofOrder)
        return kind == 2 || kind == 3 ? papers[kind] + u'Z' : QString();
    return papers.value(kind);
}

bool PresentShopFloorPaper(const QString &scenario, const QString &key, TPrintKind kind)
{
    return RCallPresentRep->PresentObject(scenario, key, {}, {}, {}, TPresentMode(PrintKindToReportMode(kind))) &&
           RCallPresentRep->GetPresentState() == TRPresentRepPersist::psPrinted;
}
