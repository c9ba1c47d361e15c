#include "AppCenter.h"

#include "framework/data/Rights.h"
#include "framework/props/IUser.h"
#include "platform/data/EError.h"

static TAppCenter Center;
TAppCenter *const AppCenter = &Center;

static auto MenuOrder(const TAppNode &node)
{
    const bool isDictionary = node.Menu == amSlowniki;
    return std::tuple(node.Menu, isDictionary == node.Group.isEmpty(), node.Group,
                      isDictionary ? node.Caption : QString(), node.Turn, node.SysId);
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
