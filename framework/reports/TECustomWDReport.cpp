#include "TECustomWDReport.h"

#include "TColumnList.h"

TECustomWDReport::TECustomWDReport(TColumnList &list) : TEOkCancelDlg("Ustawienia dotyczące raportu")
{
    const auto grouped = [&list] { return list.Group_Active; };
    const auto summed = [&list] { return list.HasSums(); };
    const auto margin = [](double &value, const QString &caption) {
        TFormElement field = Field({}, caption).As(ekNumber).Format("0.0").Width(6).Required();
        field.P.Get = [&value] { return QVariant::fromValue(TDecimal::FromDouble(value / 10, 1)); };
        field.P.Set = [&value](const QVariant &typed) { value = typed.value<TDecimal>().ToDouble() * 10; };
        return field;
    };
    SetForm(Form{Pages{
        Page(" &1 Ustawienia ogólne ", Input(list.Title, "&Tytuł:").Wide().Width(50),
             Input(list.Landscape, "Orientacja:").Choices({{false, "Pionowa", {}}, {true, "Pozioma", {}}}),
             Group("Marginesy (cm)", Row{margin(list.TopMargin, "Górny:"), margin(list.BottomMargin, "Dolny:"),
                                         margin(list.LeftMargin, "Lewy:"), margin(list.RightMargin, "Prawy:")}),
             Input(list.WordWrapMemoType, "Długie teksty:")
                 .Choices({{wwmtNone, "nie zawijaj", {}},
                           {wwmtCell, "tylko pojedyncze celki", {}},
                           {wwmtRow, "całą linię (wiersz)", {}}}),
             Input(list.WordWrapTitle, "Zawijaj nagłówki kolumn"),
             Input(list.FitLastColumn, "Ostatnia kolumna do szerokości strony"),
             Input(list.PrintDateStamp, "Drukować datę i czas?"), Input(list.PrintPageNo, "Drukować numery stron?")),
        Page(" &2 Numeracja, sumy i grupy ", Input(list.ShowLP, "Drukuj liczbę porządkową"),
             Input(list.LocalLP, "Liczba porządkowa naliczana lokalnie dla grupy").Enabled([&list] {
                 return list.ShowLP && list.Group_Active;
             }),
             Input(list.SumAgg_Active, "Pokaż sumy narastające (narastające po każdej stronie)").Enabled(summed),
             Input(list.SumFolio_Active, "Pokaż sumy \"folio\" (sumowanie dla każdej strony)").Enabled(summed),
             Input(list.Group_Active, "Grupowanie aktywne"),
             Input(list.Group_Field, "Grupuj według:").Choices(list.GetGroupFieldCandidates()).Enabled(grouped),
             Input(list.Group_ShowFooter, "Pokaż podsumowanie grupy").Enabled(grouped),
             Input(list.Group_BreakPage, "Kolejną grupę rozpocznij na nowej stronie").Enabled(grouped),
             Input(list.Group_ShowFieldInHeader, "Pokazuj wartość pola w nagłówku grupy").Enabled(grouped),
             Input(list.Group_ShowFieldLabelInHeader, "Pokazuj etykietę pola w nagłówku grupy").Enabled(grouped)),
        Page(" &3 Style ", Input(list.StyleId, "Wygląd:").As(ekList).Lines(6).Choices(list.StyleNames())),
    }});
}
