#pragma once

#include "platform/forms/Form.h"

class TShlEComsTaskPersist;

/// The comment on the change that is being made on a card. It goes into the log when the event is saved.
struct TFRLogEditor : TFormElement
{
    TFRLogEditor(TShlEComsTaskPersist &event, const QString &title);
};
