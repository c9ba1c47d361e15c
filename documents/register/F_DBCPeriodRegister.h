#pragma once

#include "framework/lists/TFDBChild.h"

class TPeriodRegisterShell;

/// The window of a register of documents. The newest ones stand at the end, as in a book.
class TFDBCPeriodRegister : public TFDBChild
{
    Q_OBJECT
protected:
    /// The last is what the printout of the current document is called.
    TFDBCPeriodRegister(const QString &name, int place, TPeriodRegisterShell &list, const QString &printout);

    void InitView() override;
    void LoadReportMenu() override;
    void PresentReport(int number, TPrintKind kind) override;

    /// Printing and mailing several documents at once.
    void AddSeriesCommands();
    /// Greyed while there is no current document, or it is not one for the command.
    TCommand WithDocument(TCommand command, const std::function<bool()> &fits = {}) const;
    /// Shows the card of something that the current document names.
    TCommand OpensCard(const QString &caption, const QString &icon, int place,
                       const std::function<QString()> &key) const;

private:
    enum { PrintoutOfCurrent = 1, OtherPrintoutOfCurrent };

    TPeriodRegisterShell &FRegister;
    const QString FPrintout;
};
