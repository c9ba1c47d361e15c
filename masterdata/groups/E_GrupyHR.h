#pragma once

#include "framework/editors/TEData.h"

class TShellEGrupyHR;
class TShellEGrupyOsobHR;

/// The card of a group of persons, with its members.
class TEGrupyHR : public TEData
{
    Q_OBJECT
public:
    explicit TEGrupyHR(TShellEGrupyHR &group);

protected:
    void Describe(TEditorPages &pages) override;
    // "New" and "delete" are about members here.
    void DoNew() override;
    void DoDelete() override;
    bool GetPresentEnabled(TGUIPresentType type) const override;
    bool GetPresentVisible(TGUIPresentType type) const override;

private:
    TShellEGrupyOsobHR &FMembers;
    QString FGroupBy;
};
