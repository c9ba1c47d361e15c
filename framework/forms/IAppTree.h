#pragma once

#include <QIcon>

/// The places of the program by their numbers (SysId): what they are called, what they look like, how they are opened.
class IAppTree
{
public:
    virtual ~IAppTree() = default;

    /// Empty when there is no such place.
    virtual QString GetCaption(int sysId) const = 0;
    virtual QIcon GetIcon(int sysId) const = 0;
    virtual void ExecuteSysId(int sysId) = 0;
};

/// Null until the program has its main window, and in tests.
extern IAppTree *AppTree;
