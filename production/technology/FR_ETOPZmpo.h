#pragma once

#include "platform/forms/Form.h"

class TShellETOPZmPo;

/// The fields of the current operation, for a card that shows the operations in a table above them.
struct TFRETOPZmpo : TFormElement
{
    /// The series is the object's, except on a deviation card.
    explicit TFRETOPZmpo(TShellETOPZmPo &operations, bool seriesEditable = false);
};
