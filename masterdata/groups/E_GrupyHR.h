#pragma once

#include "framework/editors/TEData.h"

class TFRGridView;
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
    // "New", "delete" and "print" are about members here.
    void DoNew() override;
    void DoDelete() override;
    void DoPresent(int kind) override;
    bool GetPresentEnabled(TGUIPresentType type) const override;
    bool GetPresentVisible(TGUIPresentType type) const override;

private:
    TShellEGrupyOsobHR &FMembers;
    TFRGridView *FList = nullptr;
    QString FGroupBy;
};
