#pragma once

#include "framework/data/Columns.h"

inline constexpr char MassFormat[] = "#,##0.##\" kg\";-#,##0.##\" kg\";\"\"";
inline constexpr char AreaFormat[] = "###,##0.00##\" m2\";-###,##0.00##\" m2\";\"brak\"";

/// Kept in metres, shown and typed in millimetres.
TColumnDef Millimetres(const QString &name, const QString &label);

/// Which objects a list holds, and so which of their columns it shows at first.
enum TTobView {
    tvConstruction, // the tree without details
    tvTechnology,   // the whole tree
    tvOutline,      // a narrow tree beside lists
    tvDetails,
    tvOthers
};

/// The columns of the SELECT of TShellTOBPersist_.
TFieldDefsCollection TobColumns(TTobView view);
