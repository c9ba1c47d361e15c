#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

/// Weighings that the user's groups may see. The open parameter leaves those that go on (0), those that have ended
/// since yesterday evening (1) or all that have ended (2).
class TShellWeighing : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellWeighing();

protected:
    TSqlText GetDefaultSQL() override;
};

/// The user chooses which he wants to see. The key of the document that he then goes to; empty for none.
QString ChooseWeighedDocument();
