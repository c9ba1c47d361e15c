#include "AppCenter.h"

#include "framework/data/Rights.h"
#include "framework/props/IUser.h"
#include "platform/data/EError.h"
#include "shell/places/SysIds.h"

static TAppCenter Center;
TAppCenter *const AppCenter = &Center;

/// A customer's way through the company: first contact, order, work, money. siNone stands between sections of a menu;
/// what is not here follows by its number.
static constexpr int Way[]{
    // Customers
    siCRMHome, siZadania, siTerminarz, siNone, siZgloszenia, siPismaZgloszenia, siWizytySpotkania, siUmowy, siPlany,
    siZdarzeniaKontrahenta, siNone, siLicznikiHR, siSzablonyCRM, siOknoCRM, siNone,
    // Trade
    siKontrahent, siHR, siGrupyHR, siTowary, siDokumenty, siNone, siZamowienia, siSprzedaz, siNone, siKasa, siBank,
    siRozrachunki, siRejestrySprzedazyVat, siNone, siObrotyTowaru, siObrotyZamowien, siSprzedZysk, siNone,
    // Production
    siKontraktyZlecenia, siKontrakty, siZlec, siCase_Zlecenia, siNone, siTOB, siTOP, siDefTOPOper, siReceptury, siNone,
    siPlanProd, siNone, siMistrzowka, siKRz, siAkordDRP, siKolie, siNone, siNadzorProd};

static auto MenuOrder(const TAppNode &node)
{
    const bool isDictionary = node.Menu == amSlowniki;
    return std::tuple(node.Menu, isDictionary == node.Group.isEmpty(), node.Group,
                      isDictionary ? node.Caption : QString(), std::ranges::find(Way, node.SysId) - Way, node.SysId);
}

int MenuSection(int sysId)
{
    return int(std::count(Way, std::ranges::find(Way, sysId), siNone));
}

void TAppCenter::Add(const TAppNode &node)
{
    Remove(node.SysId);
    FNodes.insert(std::ranges::upper_bound(std::as_const(FNodes), MenuOrder(node), {}, MenuOrder), node);
}

void TAppCenter::Remove(int sysId)
{
    FNodes.removeIf([sysId](const TAppNode &node) { return node.SysId == sysId; });
}

const TAppNode *TAppCenter::Find(int sysId) const
{
    const auto node = std::find_if(FNodes.begin(), FNodes.end(), [&](const TAppNode &n) { return n.SysId == sysId; });
    return node == FNodes.end() ? nullptr : &*node;
}

QString TAppCenter::GetCaption(int sysId) const
{
    const TAppNode *const node = Find(sysId);
    return node ? node->Caption : QString();
}

QIcon TAppCenter::GetIcon(int sysId) const
{
    const TAppNode *const node = Find(sysId);
    return node ? QIcon::fromTheme(node->Icon) : QIcon();
}

void TAppCenter::ExecuteSysId(int sysId)
{
    if (!Find(sysId))
        throw EError(QString("W programie nie ma miejsca nr %1.").arg(sysId));
    if (!IsNodeVisible(sysId))
        ShowPermissionMessage(rlView, GetCaption(sysId));
    else if (Open)
        Open(sysId);
}

bool IsNodeVisible(int sysId)
{
    const TAppNode *const node = AppCenter->Find(sysId);
    return node && node->Right.Level() > rlNone;
}
