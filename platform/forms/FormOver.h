#pragma once

#include "Form.h"

/// A part of a form whose named fields stand in another dataset than the rest: a second record of the same card.
inline TFormElement Over(TDataSource *record, TFormElement part)
{
    if (part.P.Kind == feField)
        part.P.Rows = record;
    if (part.P.Kind != feGrid)
        for (TFormElement &child : part.Children)
            child = Over(record, child);
    return part;
}
