#pragma once

#include "framework/lists/TFDBChild.h"

class TShellHR;

/// The register of persons and groups of persons. It takes vCards and attachments that are dropped on it.
class TFDBCHR : public TFDBChild
{
    Q_OBJECT
public:
    explicit TFDBCHR(TShellHR &list);

protected:
    void DoNew() override;
    void InitView() override;

private:
    void AddContractorChoice();
    void AddCommands();
    void ShowWhose();
    void Dropped(const QStringList &files, const QString &text);

    TShellHR &FList;
    QString FWhose;
};
