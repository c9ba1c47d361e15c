#pragma once

#include "framework/forms/TEOkCancelDlg.h"
#include "platform/reports/TReportStyle.h"

/// The looks that printed lists can be given: those that come with the program, and what the user made of them.
class TPrintStyles
{
public:
    TPrintStyles();

    /// The styles of that name, or the first ones.
    const TReportStyles &Find(const QString &name) const;
    QStringList Names() const;
    /// A look that came with the program cannot be deleted.
    bool IsOwn(const QString &name) const;

    /// Instead of the one of that name, or beside the others.
    void Put(const TReportStyles &styles);
    void Delete(const QString &name);
    /// Keeps what the user changed in his profile.
    void Save() const;

private:
    TReportStyleSheet FDelivered, FSheet;
};

/// A few rows as they would be printed.
QPixmap StyleSample(const TReportStyles &styles, double scale);

/// Letters, colours and frames of one look.
class TEStylesWDReport : public TEOkCancelDlg
{
public:
    explicit TEStylesWDReport(TReportStyles &styles);

private:
    TReportStyle &Item() { return FStyles.Items[FItem]; }
    TFormElement Frame(TReportLook::TFrameSide side, const QString &caption);
    void ChooseFont();
    void ChooseColour(QColor &colour);
    void ShowSample();

    TReportStyles &FStyles;
    int FItem = 0;
    QLabel *FSample;
};
