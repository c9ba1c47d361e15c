#include "E_SimilarSegmentTowr.h"

#include "C_GoodsNames.h"
#include "framework/forms/TEOkCancelDlg.h"

bool ShowSimilarSegmentDialog(QString &pattern)
{
    QStringList segments(6);
    Group fields("Segmenty nazwy");
    for (int number = 1; number <= 5; ++number) {
        TFormElement field = Input(segments[number - 1], QString("Segment &%1:").arg(number)).As(ekLookup);
        field.P.List = NameSegments(number);
        fields.Children.push_back(field.AnyText().Width(40));
    }
    fields.Children.push_back(Input(segments[5], "Segment &6:").Width(40).MaxLength(255));
    TEOkCancelDlg dialog("Podaj szukany wzorzec",
                         Form{fields, Text([&] { return "Wzorzec: " + GoodsPatternOf(segments); })});
    dialog.AddSideButton("O&dśwież segm.", RefreshLookups, "view-refresh");
    const bool agreed = dialog.Execute();
    pattern = agreed ? GoodsPatternOf(segments) : QString();
    return agreed;
}
