#pragma once

#include "platform/forms/Form.h"

class TGridList;
class TShellETOPZmPo;

/// The fields of the current operation, for a card that shows the operations in a table above them.
struct TFRETOPZmpo : TFormElement
{
    /// The series is the object's, except on a deviation card.
    explicit TFRETOPZmpo(TShellETOPZmPo &operations, bool seriesEditable = false);
};

/// What follows for the columns of that table from the operation that the user stands on.
void FitOperationColumns(TShellETOPZmPo &operations, TGridList &table);
