#pragma once

#include "platform/forms/Form.h"

/// Five texts of a dictionary's row whose meaning the company chooses, for its own queries and printouts.
inline Form WithParameterFields(Form form)
{
    const auto parameter = [](int number) {
        return Field(QString("param%1").arg(number), QString("Parametr %1:").arg(number)).Width(20);
    };
    for (const TFormElement &row :
         {Row{parameter(1), parameter(2)}, Row{parameter(3), parameter(4)}, Row{parameter(5)}})
        form.Children.push_back(row);
    return form;
}
